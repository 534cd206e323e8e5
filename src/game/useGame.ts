/*
 * Keeps one falling-block game going, with a timer and the player acting on the same board and
 * piece. begin() has to come before run(): it deals the pieces and resets the score, while run()
 * only starts the timer and draws. Ticks, moves and turns try a position with collides first and
 * change nothing if it is taken. A piece that can fall no further goes through lockAndAdvance,
 * which scores, deals the next one and may end the game. Only `shown` is reactive; board and
 * pieces are plain variables, so a change to them is seen only after redraw.
 */
import type { Board, Piece } from './rules'
import { reactive } from 'vue'
import { background, drawBoard, drawPreview } from './drawGame'
import {
  atSpawn,
  clearLines,
  collides,
  createEmptyBoard,
  ghostRow,
  gravityPeriod,
  levelForLines,
  lineClearScore,
  lockPiece,
  rotateClockwise,
  spawnPiece,
} from './rules'

export interface GameCanvases {
  gameCanvas: HTMLCanvasElement | null
  holdCanvas: HTMLCanvasElement | null
  nextCanvas: HTMLCanvasElement | null
}

/** One game after the other: what the view shows of it, and what a player can do. */
export function useGame(canvases: () => GameCanvases | null, onGameOver: () => void) {
  const shown = reactive({ score: 0, lines: 0, level: 1, isPlaying: false, isGameOver: false })
  let board: Board = createEmptyBoard()
  let currentPiece: Piece | null = null
  let nextPiece: Piece = spawnPiece()
  let heldPiece: Piece | null = null
  let canHold = true
  let gravity: ReturnType<typeof setInterval> | undefined

  function redraw() {
    const { gameCanvas, holdCanvas, nextCanvas } = canvases() ?? {}
    const context = gameCanvas?.getContext('2d')
    if (context)
      drawBoard(context, gameCanvas!, board, currentPiece)
    for (const [canvas, piece] of [[holdCanvas, heldPiece], [nextCanvas, nextPiece]] as const) {
      const context = canvas?.getContext('2d')
      if (context)
        drawPreview(context, canvas!, piece)
    }
  }

  // The old timer goes first, or a second run() would leave two of them pulling at one piece. The
  // period is read once here, so a new level speeds up nothing until this is called again.
  function startGravity() {
    clearInterval(gravity)
    gravity = setInterval(fall, gravityPeriod(shown.level))
  }
  const stopGravity = () => clearInterval(gravity)

  function takeNext() {
    currentPiece = nextPiece
    nextPiece = spawnPiece()
  }

  function fall() {
    if (!currentPiece)
      return
    if (collides(currentPiece, board, 0, 1))
      return lockAndAdvance(currentPiece)
    currentPiece.y++
    redraw()
  }

  function lockAndAdvance(piece: Piece) {
    lockPiece(piece, board)
    const { newBoard, linesCleared } = clearLines(board)
    board = newBoard
    if (linesCleared) {
      shown.lines += linesCleared
      // Counts with the level from before this clear; a rise below pays only from the next clear
      // on.
      shown.score += lineClearScore(linesCleared, shown.level)
      const level = levelForLines(shown.lines)
      if (level > shown.level) {
        shown.level = level
        startGravity()
      }
    }
    takeNext()
    canHold = true
    // No room for the new piece ends the game. Nothing is drawn then, so the canvas keeps its last
    // picture.
    if (collides(currentPiece!, board)) {
      shown.isGameOver = true
      stopGravity()
      onGameOver()
    }
    else {
      redraw()
    }
  }

  /** Only a game that is being played listens. */
  const whilePlaying = (act: (piece: Piece) => void) => () => {
    if (currentPiece && shown.isPlaying && !shown.isGameOver)
      act(currentPiece)
  }

  const move = (columnOffset: number, rowOffset: number) => whilePlaying((piece) => {
    if (collides(piece, board, columnOffset, rowOffset))
      return
    piece.x += columnOffset
    piece.y += rowOffset
    redraw()
  })

  const operations = {
    moveLeft: move(-1, 0),
    moveRight: move(1, 0),
    softDrop: move(0, 1),
    rotate: whilePlaying((piece) => {
      const turned = rotateClockwise(piece)
      if (collides(turned, board))
        return
      currentPiece = turned
      redraw()
    }),
    hardDrop: whilePlaying((piece) => {
      piece.y = ghostRow(piece, board)
      // Drawn before locking, since lockAndAdvance draws nothing when the game ends with this
      // piece.
      redraw()
      lockAndAdvance(piece)
    }),
    holdPiece: whilePlaying((piece) => {
      if (!canHold)
        return
      if (heldPiece)
        currentPiece = atSpawn(heldPiece)
      else
        takeNext()
      // `piece` is still the one that was in play, although currentPiece has been replaced above.
      heldPiece = { ...piece, x: 0, y: 0 }
      // Only locking a piece, or a new game, allows the next swap; otherwise two pieces could be
      // exchanged forever without landing.
      canHold = false
      redraw()
    }),
  }

  return {
    shown,
    ...operations,

    /** Prepares a new game, whose view can then be drawn. */
    begin() {
      stopGravity()
      board = createEmptyBoard()
      heldPiece = null
      canHold = true
      // Dealt anew before takeNext, or the game would open with the piece left over from the last
      // one.
      nextPiece = spawnPiece()
      takeNext()
      Object.assign(shown, { score: 0, lines: 0, level: 1, isPlaying: true, isGameOver: false })
    },

    /** Lets the pieces fall, once there is something to draw on. */
    run() {
      if (!canvases()?.gameCanvas?.getContext('2d'))
        throw new Error('Failed to get canvas context')
      startGravity()
      redraw()
    },

    /** Back to the menu; an unfinished game is gone. */
    end() {
      stopGravity()
      const canvas = canvases()?.gameCanvas
      const context = canvas?.getContext('2d')
      if (context) {
        context.fillStyle = background
        context.fillRect(0, 0, canvas!.width, canvas!.height)
      }
      // Score, lines and level stay as they were until begin() resets them.
      Object.assign(shown, { isPlaying: false, isGameOver: false })
    },
  }
}
