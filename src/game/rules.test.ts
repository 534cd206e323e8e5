/*
 * Tests the rules as plain functions on small boards built by hand: turning, landing, clearing
 * rows, and the numbers for score, level and speed. `lockPiece` writes into the board it is given,
 * so the order of steps within a test matters.
 */
import type { Piece } from './rules'
import { expect, it } from 'vitest'
import { clearLines, collides, columns, createEmptyBoard, ghostRow, gravityPeriod, levelForLines, lineClearScore, lockPiece, rotateClockwise, rows } from './rules'

const bar: Piece = { shape: [[1, 1, 1, 1]], colorIndex: 0, x: 3, y: 0 }
const tee: Piece = { shape: [[0, 1, 0], [1, 1, 1]], colorIndex: 2, x: 4, y: 0 }

it('turns a piece about its corner, and refuses a turn beside the wall', () => {
  expect(rotateClockwise(tee).shape).toEqual([[1, 0], [1, 1], [1, 0]])
  // Upright, the bar is one column wide and fits at column 9; turned back it would reach column
  // 12.
  const upright = { ...rotateClockwise(bar), x: columns - 1 }
  expect(collides(upright, createEmptyBoard())).toBe(false)
  expect(collides(rotateClockwise(upright), createEmptyBoard())).toBe(true)
})

it('lets a piece come to rest on what lies there', () => {
  const board = createEmptyBoard()
  expect(ghostRow(bar, board)).toBe(rows - 1)
  lockPiece({ ...bar, y: rows - 1 }, board)
  // The bar fills row 19, so the tee, two rows high, has its top at 17.
  expect(ghostRow(tee, board)).toBe(rows - 3)
  expect(collides({ ...tee, y: -1 }, board)).toBe(false)
})

it('takes full rows away and keeps the others in order', () => {
  const board = createEmptyBoard()
  board[rows - 1]!.fill(3)
  board[rows - 2]![4] = 5
  board[rows - 3]!.fill(1)
  const { newBoard, linesCleared } = clearLines(board)
  expect(linesCleared).toBe(2)
  expect(newBoard).toHaveLength(rows)
  expect(newBoard[rows - 1]![4]).toBe(5)
  expect(newBoard.flat().filter(Boolean)).toEqual([5])
})

it('counts points by lines and level, and falls faster at each level', () => {
  expect([lineClearScore(4, 3), lineClearScore(2, 1)]).toEqual([2400, 300])
  expect([9, 10, 25].map(levelForLines)).toEqual([1, 2, 3])
  // Level 19 just reaches the floor of 100; level 30 would otherwise come out negative.
  expect([1, 2, 18, 19, 30].map(gravityPeriod)).toEqual([1000, 950, 150, 100, 100])
})
