import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import type { ViewProps } from 'react-native';
import { View as PlainView } from '../react-native/view';
import { awaitMoves } from './gestures';

type Props = ViewProps & { ref?: Ref<never> };

/** An element with a gesture; every other one scrolls without asking the page. */
function GestureView({ ref, ...props }: Props) {
  const element = useRef<HTMLElement>(null);
  useImperativeHandle(ref, () => element.current as never, []);
  useEffect(() => (element.current ? awaitMoves(element.current) : undefined), []);
  return <PlainView {...props} ref={element as Ref<never>} />;
}

export function View(props: Props) {
  // Called and not drawn: a page has hundreds of them, and each layer more would cost all of them.
  const plain = PlainView(props);
  return 'onResponderMove' in props ? <GestureView {...props} /> : plain;
}
