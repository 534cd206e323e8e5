// The rules are plain on purpose: a turn that doesn't fit is refused, a resting piece locks at the next tick, drops give no points.

export const columns = 10
export const rows = 20

/** Top row first. A cell is 0 when empty, else the kind of the piece that filled it, plus 1. */
export type Board = number[][]

export interface Piece {
  /** rows of 0 and 1, the top one first */
  shape: number[][]
  colorIndex: number
  /** where the upper left corner of its box stands on the board */
  x: number
  y: number
}

/** By kind: I, O, T, S, Z, J, L. */
const shapes = [
  [[1, 1, 1, 1]],
  [[1, 1], [1, 1]],
  [[0, 1, 0], [1, 1, 1]],
  [[0, 1, 1], [1, 1, 0]],
  [[1, 1, 0], [0, 1, 1]],
  [[1, 0, 0], [1, 1, 1]],
  [[0, 0, 1], [1, 1, 1]],
]

const emptyRow = (): number[] => Array.from({ length: columns }, () => 0)
export const createEmptyBoard = (): Board => Array.from({ length: rows }, emptyRow)

/** At the top of the board, in its middle. */
export function atSpawn(piece: Pick<Piece, 'shape' | 'colorIndex'>): Piece {
  return { ...piece, x: columns / 2 - Math.floor(piece.shape[0]!.length / 2), y: 0 }
}

export function spawnPiece(): Piece {
  const colorIndex = Math.floor(Math.random() * shapes.length)
  return atSpawn({ shape: shapes[colorIndex]!, colorIndex })
}

/** The filled cells of a piece, by column and row of the board. */
export function* cellsOf({ shape, x, y }: Piece): Generator<[column: number, row: number]> {
  for (const [r, row] of shape.entries()) {
    for (const [c, cell] of row.entries()) {
      if (cell)
        yield [x + c, y + r]
    }
  }
}

/** Whether the piece, moved so far, would leave the board or overlap what lies there. Above the board there are only walls. */
export function collides(piece: Piece, board: Board, columnOffset = 0, rowOffset = 0): boolean {
  for (const [x, y] of cellsOf(piece)) {
    const [column, row] = [x + columnOffset, y + rowOffset]
    if (column < 0 || column >= columns || row >= rows || (row >= 0 && board[row]![column]))
      return true
  }
  return false
}

export function lockPiece(piece: Piece, board: Board): void {
  for (const [column, row] of cellsOf(piece)) {
    if (row >= 0)
      board[row]![column] = piece.colorIndex + 1
  }
}

export function clearLines(board: Board): { newBoard: Board, linesCleared: number } {
  const left = board.filter(row => row.includes(0))
  const linesCleared = rows - left.length
  return { newBoard: [...Array.from({ length: linesCleared }, emptyRow), ...left], linesCleared }
}

export const lineClearScore = (lines: number, level: number): number => [0, 100, 300, 500, 800][lines]! * level

export const levelForLines = (lines: number): number => Math.floor(lines / 10) + 1

/** How long a piece rests on each row, in milliseconds. */
export const gravityPeriod = (level: number): number => Math.max(100, 1000 - (level - 1) * 50)

/** About the upper left corner of its box. */
export function rotateClockwise(piece: Piece): Piece {
  const { shape } = piece
  return { ...piece, shape: shape[0]!.map((_, column) => shape.map(row => row[column]!).reverse()) }
}

/** Where the piece would come to rest. */
export function ghostRow(piece: Piece, board: Board): number {
  let rowOffset = 0
  while (!collides(piece, board, 0, rowOffset + 1))
    rowOffset++
  return piece.y + rowOffset
}
