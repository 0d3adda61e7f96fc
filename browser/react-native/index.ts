// `react-native` for a television in a browser. What is named here stands in place of the ready-made one.
import './focus/commands';
import './remote/keys';
import './styles';

export { AppState } from './app-state';
export { TVFocusGuideView } from './focus/guide';
export { ScrollView } from './focus/scroll-view';
export { FlatList, SectionList, VirtualizedList } from './list';
export * from './packages';
export { Pressable } from './pressable';
export { BackHandler } from './remote/back-handler';
export { Keyboard } from './remote/keyboard';
export { TVEventHandler, useTVEventHandler } from './remote/tv-events';
export { Dimensions, PixelRatio, useWindowDimensions } from './screen-size';
export { Modal, Stage } from './stage';
export { TextInput } from './text-input';

/** An element is its own handle. */
export const findNodeHandle = (node: HTMLElement | null) => node;
