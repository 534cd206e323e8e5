import type { FunctionalComponent, Prop, VNode } from 'vue'

/** Makes a component of a drawing function, for screens that hold few of it. Vue wants to hear of each prop. */
export function drawnComponent<Props extends object>(
  draw: (props: Props) => VNode | VNode[],
  props: { [Name in keyof Required<Props>]: Prop<any> },
): FunctionalComponent<Props> {
  const component: FunctionalComponent<Props> = props => draw(props)
  component.props = props
  return component
}
