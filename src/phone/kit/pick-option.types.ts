export interface PickOption {
  key: string;
  label: string;
  /** Dimmed, can't be chosen, and has neither tick nor star. */
  disabled?: boolean;
  /** Never has a tick: the row for "all" at the head of a list. */
  fixed?: boolean;
}

/** A picker changes and closes nothing by itself: every press goes to the caller. */
export interface PickerProps {
  visible: boolean;
  title: string;
  options: readonly PickOption[];
  /** Null for a menu of actions. */
  selectedKey?: string | null;
  onSelect: (key: string) => void;
  onClose: () => void;
  /** The row whose star is lit. */
  defaultKey?: string | null;
  /** With it each row has a star. */
  onSetDefault?: (key: string) => void;
}
