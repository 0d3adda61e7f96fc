import { type ComponentType, createElement, lazy, type ReactNode, useState } from 'react';

/** A page whose file is loaded when it is first shown, or warmed before. */
export interface LatePage<Props> {
  shown(): ComponentType<Props>;
  warm(): void;
}

export function latePage<Props>(load: () => Promise<{ default: ComponentType<Props> }>): LatePage<Props> {
  let loaded: ComponentType<Props> | null = null;
  const fetchPage = async () => {
    const module = await load();
    loaded = module.default;
    return module;
  };
  const Lazy = lazy(fetchPage as () => Promise<{ default: ComponentType }>) as unknown as ComponentType<Props>;
  return {
    shown: () => loaded ?? Lazy,
    // A page that can't be loaded ahead is asked for again when it is shown.
    warm: () => void fetchPage().catch(() => {}),
  };
}

/**
 * A warmed page draws at once; a lazy component would still show its placeholder first, for 300 ms at the least. The
 * choice holds as long as the page is shown, or it would begin anew once its file has come.
 */
export function Late<Props extends object>({ page, ...props }: { page: LatePage<Props> } & Props): ReactNode {
  const [choice, setChoice] = useState(() => ({ page, Shown: page.shown() }));
  let { Shown } = choice;
  if (choice.page !== page) {
    // Another page in the same place.
    Shown = page.shown();
    setChoice({ page, Shown });
  }
  return createElement(Shown, props as unknown as Props);
}
