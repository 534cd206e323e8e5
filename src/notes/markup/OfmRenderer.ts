/*
 * Turns a text into virtual nodes through a component whose `setup` holds the drawing functions.
 * The text is parsed into a tree, which is cut to its beginning while the surroundings provide a
 * true `isTextCutKey`. `draw` then maps a node to elements or components and goes through
 * `drawAll` for what is nested in it. Hashtags, search lines and functions may come out as plain
 * elements, depending on routes, preferences and arguments. The tree and the animation preference
 * are read reactively, so a change of either draws the text again.
 */
import type { PropType, VNodeArrayChildren } from 'vue'
import type { FunctionArguments, OfmNode } from './parser/nodes'
import type { TextEmoji, UserLite } from '@/core/api/records/user'
import { computed, defineAsyncComponent, defineComponent, h, inject } from 'vue'
import { host } from '@/core/instance/address'
import { leadsSomewhere } from '@/core/router/leadsSomewhere'
import { useLinkEvents } from '@/core/router/useLinkEvents'
import { $store } from '@/core/stores/preferences'
import { drawEmoji } from '@/ui/emoji/OvEmoji'
import { functionLook, prefersReducedMotion } from './animatedFunctions'
import { beginningOf, isTextCutKey } from './beginningOf'
import OvLink from './OvLink.vue'
import OvMention from './OvMention.vue'
import OvUrl from './OvUrl.vue'
import { parsedText } from './parsedText'

const OvCode = defineAsyncComponent(() => import('./OvCode.vue'))
const OvFormula = defineAsyncComponent(() => import('./OvFormula.vue'))
const OvSearchLine = defineAsyncComponent(() => import('./OvSearchLine.vue'))
const OvSparkle = defineAsyncComponent(() => import('./OvSparkle.vue'))

/** Draws the tree of a text: every node as an element or a component, never as HTML. */
export default defineComponent({
  props: {
    text: { type: String, required: true },
    nowrap: Boolean,
    author: Object as PropType<Pick<UserLite, 'host'> | null>,
    customEmojis: Array as PropType<readonly TextEmoji[] | null>,
    isNote: Boolean,
  },
  setup(props) {
    const isCut = inject(isTextCutKey, null)
    // Worked out again only when the text or the cut changes; a redraw for another reason, such as
    // the animation preference, reuses the tree.
    const tree = computed(() => isCut?.value ? beginningOf(parsedText(props.text)) : parsedText(props.text))
    const rel = 'nofollow noopener'
    const { follow, offer } = useLinkEvents()

    // `draw` answers with an array, so that a function without a look of its own can dissolve into
    // its children; `flatMap` removes that one level.
    const drawAll = (nodes: readonly OfmNode[]): VNodeArrayChildren => nodes.flatMap(draw)

    function draw(node: OfmNode): VNodeArrayChildren {
      switch (node.type) {
        case 'text': return drawLines(node.props.text, props.nowrap)
        case 'bold': return [h('b', drawAll(node.children))]
        case 'strike': return [h('del', drawAll(node.children))]
        case 'italic': return [h('i', { style: 'font-style: oblique' }, drawAll(node.children))]
        case 'small': return [h('small', { style: 'opacity: 0.7' }, drawAll(node.children))]
        case 'center': return [h('div', { style: 'text-align: center' }, drawAll(node.children))]
        case 'quote': return [h(props.nowrap ? 'span' : 'div', { class: 'quote' }, drawAll(node.children))]
        case 'plain': return [h('span', drawAll(node.children))]
        case 'url': return [h(OvUrl, { url: node.props.url, rel })]
        case 'link': return [h(OvLink, { url: node.props.url, rel }, () => drawAll(node.children))]
        case 'mention': return [h(OvMention, {
          username: node.props.username,
          host: node.props.host ?? props.author?.host ?? host,
        })]
        case 'hashtag': return [drawHashtag(node.props.hashtag)]
        case 'blockCode': return [h(OvCode, node.props)]
        case 'inlineCode': return [h(OvCode, { code: node.props.code, inline: true })]
        case 'emojiCode': return [drawEmoji({ emoji: `:${node.props.name}:`, customEmojis: props.customEmojis })]
        case 'unicodeEmoji': return [drawEmoji({ emoji: node.props.emoji, customEmojis: props.customEmojis })]
        case 'mathInline': return [h(OvFormula, { formula: node.props.formula, block: false })]
        case 'mathBlock': return [h(OvFormula, { formula: node.props.formula, block: true })]
        case 'search': return [leadsSomewhere('/search')
          ? h(OvSearchLine, { query: node.props.query })
          : h(props.nowrap ? 'span' : 'div', node.props.content)]
        case 'fn': return drawFunction(node.props.name, node.props.args, drawAll(node.children))
      }
    }

    function drawHashtag(hashtag: string) {
      const path = `${props.isNote ? '/tags/' : '/explore/tags/'}${encodeURIComponent(hashtag)}`
      return leadsSomewhere(path)
        ? h('a', { href: path, class: 'hashtag', onClick: follow, onContextmenu: offer }, `#${hashtag}`)
        : h('span', { class: 'hashtag' }, `#${hashtag}`)
    }

    function drawFunction(name: string, args: FunctionArguments, children: VNodeArrayChildren): VNodeArrayChildren {
      const animated = $store.reactiveState.animatedOfm.value
      // `running` also needs the device's consent, whereas `animated` is the reader's preference
      // alone. `tada` goes by `animated`, most others by `running`, so both are handed over.
      const look = functionLook(name, args, { animated, running: animated && !prefersReducedMotion() })
      // The name is shown again without its arguments, but the children stay drawn: `$[nothing.a=1
      // **z**]` reads `$[nothing z]`, with a bold z.
      if (!look)
        return [h('span', [`$[${name} `, ...children, ']'])]
      if (look.sparkles)
        return [h(OvSparkle, () => children)]
      // A sparkle that may not run ends here with neither style nor class, and leaves just its
      // children.
      return look.style || look.class ? [h('span', { style: look.style, class: look.class }, children)] : children
    }

    return () => drawAll(tree.value)
  },
})

function drawLines(text: string, onOneLine: boolean): VNodeArrayChildren {
  // `\r\n?` comes first so that a Windows line end counts once: `a\r\nb` gives a, a break and b,
  // or a, a space and b on one line.
  return text.split(/\r\n?|\n/).flatMap((line, index) => index ? [onOneLine ? ' ' : h('br'), line] : [line])
}
