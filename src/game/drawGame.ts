/*
 * Paints the game onto 2D canvases and keeps nothing between calls. `drawBoard` fills the whole
 * canvas first, then lays grid, resting blocks, landing outline and falling piece over each other,
 * so the order of the calls decides what covers what. The preview uses the same coloured squares
 * without the highlight, and places them by pixel instead of by board cell.
 */
import type { Board, Piece } from './rules'
import { cellsOf, columns, ghostRow, rows } from './rules'

/**
 * In canvas pixels: ten columns and twenty rows fill 300 by 600.
 */
export const cellSize = 30
export const background = '#1a1a2e'

/** By kind of piece. */
const colors = ['#00ffff', '#ffff00', '#800080', '#00ff00', '#ff0000', '#0000ff', '#ff7f00']

export function drawBoard(context: CanvasRenderingContext2D, { width, height }: HTMLCanvasElement, board: Board, piece: Piece | null): void {
  context.fillStyle = background
  context.fillRect(0, 0, width, height)

  context.strokeStyle = 'rgba(255, 255, 255, 0.05)'
  context.lineWidth = 1
  context.beginPath()
  // Runs up to and including `columns`, so that the right edge gets its line too.
  for (let column = 0; column <= columns; column++) {
    context.moveTo(column * cellSize, 0)
    context.lineTo(column * cellSize, height)
  }
  for (let row = 0; row <= rows; row++) {
    context.moveTo(0, row * cellSize)
    context.lineTo(width, row * cellSize)
  }
  context.stroke()

  // Cells hold the kind plus 1: 0 is skipped, and a 3 takes colour 2.
  board.forEach((cells, row) => cells.forEach((cell, column) => cell && drawBlock(context, column, row, cell - 1)))
  if (!piece)
    return
  const y = ghostRow(piece, board)
  // A piece that already rests would only get the outline on top of its own place.
  if (y !== piece.y) {
    for (const [column, row] of cellsOf({ ...piece, y }))
      drawGhostBlock(context, column, row, piece.colorIndex)
  }
  for (const [column, row] of cellsOf(piece))
    drawBlock(context, column, row, piece.colorIndex)
}

export function drawBlock(context: CanvasRenderingContext2D, column: number, row: number, colorIndex: number): void {
  const [x, y] = [column * cellSize, row * cellSize]
  drawSquare(context, x, y, colorIndex)
  context.fillStyle = 'rgba(255, 255, 255, 0.2)'
  context.fillRect(x + 2, y + 2, cellSize - 4, 4)
}

function drawSquare(context: CanvasRenderingContext2D, x: number, y: number, colorIndex: number): void {
  context.fillStyle = colors[colorIndex]!
  context.fillRect(x, y, cellSize, cellSize)
  context.strokeStyle = 'rgba(0, 0, 0, 0.5)'
  context.lineWidth = 2
  context.strokeRect(x, y, cellSize, cellSize)
}

/** Where the piece will land. */
export function drawGhostBlock(context: CanvasRenderingContext2D, column: number, row: number, colorIndex: number): void {
  const square = [column * cellSize + 2, row * cellSize + 2, cellSize - 4, cellSize - 4] as const
  context.strokeStyle = colors[colorIndex]!
  context.lineWidth = 2
  context.strokeRect(...square)
  // Two more hex digits are the opacity: 20 is 32 of 255, about an eighth.
  context.fillStyle = `${colors[colorIndex]}20`
  context.fillRect(...square)
}

/** One piece in the middle of a small canvas. The last one still shines through. */
export function drawPreview(context: CanvasRenderingContext2D, { width, height }: HTMLCanvasElement, piece: Piece | null): void {
  context.fillStyle = 'rgba(26, 26, 46, 0.5)'
  context.fillRect(0, 0, width, height)
  if (!piece)
    return
  const left = (width - piece.shape[0]!.length * cellSize) / 2
  const top = (height - piece.shape.length * cellSize) / 2
  // With its position set to zero, the piece yields cells counted from its own box, which `left`
  // and `top` then centre.
  for (const [column, row] of cellsOf({ ...piece, x: 0, y: 0 }))
    drawSquare(context, left + column * cellSize, top + row * cellSize, piece.colorIndex)
}
