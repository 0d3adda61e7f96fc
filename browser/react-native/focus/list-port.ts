/*
 * How a list takes part in the focus engine: it draws its cells inside `<InsideScroller scroller={…}>` and hands over
 * one lasting record that answers the questions of `Scroller`. The innermost list around an element is asked first.
 * Distances are in layout units, which are pixels before the stage is scaled to the window.
 */
export { InsideScroller } from './react';
export type { Scroller } from './scrolling';
