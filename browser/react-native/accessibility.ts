/** A page can't tell whether a screen reader runs. What hides by itself would never hide if it said that one does. */
export const AccessibilityInfo = {
  isScreenReaderEnabled: () => Promise.resolve(false),
  addEventListener: () => ({ remove: () => {} }),
};
