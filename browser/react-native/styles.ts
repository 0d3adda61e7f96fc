/*
 * Native builds draw gradients from a style of their own name; a page knows the same value as a background image.
 */
export function drawGradients(): void {
  Object.defineProperty(CSSStyleDeclaration.prototype, 'experimental_backgroundImage', {
    configurable: true,
    get(this: CSSStyleDeclaration) {
      return this.backgroundImage;
    },
    set(this: CSSStyleDeclaration, value: string) {
      this.backgroundImage = value;
    },
  });
}
