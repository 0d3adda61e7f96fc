const ELEMENTS = 500;
const ACROSS = 25;
const STEPS: Record<string, number> = { ArrowRight: 1, ArrowLeft: -1, ArrowDown: ACROSS, ArrowUp: -ACROSS };

/** What everything is compared with: plain elements, and a border that the arrow keys move. */
export function drawBarePage(root: HTMLElement): void {
  root.style.cssText = `display:grid;grid-template-columns:repeat(${ACROSS},1fr);gap:4px;color:white`;
  const elements = Array.from({ length: ELEMENTS }, (_, index) => {
    const element = document.createElement('div');
    element.textContent = String(index);
    element.style.cssText = 'height:40px;border:4px solid transparent';
    return element;
  });
  root.append(...elements);
  let at = 0;
  const border = (color: string) => {
    (elements[at] as HTMLElement).style.borderColor = color;
  };
  border('white');
  window.addEventListener('keydown', ({ key }) => {
    border('transparent');
    at = Math.max(0, Math.min(ELEMENTS - 1, at + (STEPS[key] ?? 0)));
    border('white');
  });
}
