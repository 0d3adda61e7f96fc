export interface TrayGroup {
  id: string;
  title: string;
  options: readonly { key: string; label: string }[];
  /** The chosen key of a group in which one is chosen. */
  selectedKey?: string;
  /** The keys that are on; their presence makes each option switch by itself. */
  selectedKeys?: readonly string[];
  onSelect: (key: string) => void;
  onResetAll?: () => void;
  resetLabel?: string;
}

export type TrayRowMode = 'radio' | 'check' | 'action';

export function trayRowMode(group: TrayGroup): 'radio' | 'check' {
  return group.selectedKeys ? 'check' : 'radio';
}

export function trayRowOn(group: TrayGroup, key: string): boolean {
  return group.selectedKeys ? group.selectedKeys.includes(key) : group.selectedKey === key;
}

/** Everything can be switched back on only where something is off. */
export function trayShowsReset({ onResetAll, selectedKeys, options }: TrayGroup): boolean {
  return (
    onResetAll !== undefined &&
    selectedKeys !== undefined &&
    options.some((option) => !selectedKeys.includes(option.key))
  );
}
