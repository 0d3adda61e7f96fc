import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { usePalette } from '@/kit';

/** The scrolled body of the home page. */
export function HubScroll({ children }: { children: ReactNode }) {
  const { spacing } = usePalette();
  const { bottom } = useSafeAreaInsets();
  return (
    <ScrollView
      contentContainerStyle={{ paddingTop: spacing(4), paddingBottom: bottom + spacing(6) }}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
    >
      {children}
    </ScrollView>
  );
}
