import { useMemo, useState } from 'react';
import { GLIMPSE_COPY, kindChoices, seenChoices } from '@/features/glimpses/copy';
import { findPart, OPEN_GLIMPSE_FILTERS } from '@/features/glimpses/queries';
import type { GlimpseFilters } from '@/features/glimpses/wire';
import { useTexts } from '@/foundation';
import { ChipCluster } from '@/phone/kit/chip-cluster';
import { PillChip } from '@/phone/kit/pill-chip';
import { FindFilterSheet } from '../search/find-filter-sheet';

interface GlimpseFilterSheetProps {
  visible: boolean;
  value: GlimpseFilters;
  onApply: (filters: GlimpseFilters) => void;
  onClose: () => void;
}

/** The filters of a search, and two that only trailers have. */
export function GlimpseFilterSheet({ visible, value, onApply, onClose }: GlimpseFilterSheetProps) {
  const t = useTexts();
  const [own, setOwn] = useState({ visible, kind: value.kind, showSeen: value.showSeen });
  // Each opening begins with the filters in force.
  if (own.visible !== visible)
    setOwn(visible ? { visible, kind: value.kind, showSeen: value.showSeen } : { ...own, visible });
  const { kind, showSeen } = own;
  const find = useMemo(() => findPart(value), [value]);
  return (
    <FindFilterSheet
      visible={visible}
      value={find}
      onApply={(settled) => onApply({ ...settled, kind, showSeen })}
      onReset={() => onApply(OPEN_GLIMPSE_FILTERS)}
      onClose={onClose}
      lead={
        <ChipCluster title={t(GLIMPSE_COPY.kindGroup)}>
          {kindChoices(t).map(({ value: choice, label }) => (
            <PillChip
              key={label}
              label={label}
              selected={choice === kind}
              onPress={() => setOwn({ ...own, kind: choice })}
            />
          ))}
        </ChipCluster>
      }
      tail={
        <ChipCluster title={t(GLIMPSE_COPY.seenGroup)}>
          {seenChoices(t).map(({ value: choice, label }) => (
            <PillChip
              key={label}
              label={label}
              selected={choice === showSeen}
              onPress={() => setOwn({ ...own, showSeen: choice })}
            />
          ))}
        </ChipCluster>
      }
    />
  );
}
