/*
 * Compares the whole style sheet built from four fields as text, so blank lines, indentation and
 * the final line break count too.
 */
import { expect, it } from 'vitest'
import { buildProfileCss } from './profileCss'

it('writes a style sheet from a few fields', () => {
  expect(buildProfileCss({ avatarBorder: '1px solid red', avatarShadow: 'none', nameColor: '#123456', nameEffect: 'glow' })).toBe(`.avatar {
  border: 1px solid red;
  box-shadow: none;
  transition: transform 0.3s ease;
}

.avatar:hover {
  transform: scale(1.1);
}

.name {
  color: #123456;
  text-shadow: 0 0 10px #123456;
}
`)
})
