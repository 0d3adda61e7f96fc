export { FlatList } from './flat-list';
export { SectionList } from './section-list';
export { VirtualizedList } from './virtualized-list';
