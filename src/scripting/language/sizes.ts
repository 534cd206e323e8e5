// Roughly, in bytes. Nobody needs them to be exact: a program that goes on making and keeping things passes any limit.

/** A value's own record, such as that of a number. */
export const sizeOfRecord = 50
export const sizeOfElement = 10
/** That of an object or a scope, without its members. */
export const sizeOfMap = 200
/** What the browser keeps for a function of its own, such as a random generator, or for work that waits. */
export const sizeOfClosure = 3000
/** What one step of a program may leave behind. */
export const sizeOfStep = 100

/** Of all that programs have made so far, whether somebody still holds it or not. */
export const made = { bytes: 0 }
