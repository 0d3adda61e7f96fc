import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Button } from '@/kit';
import { SIGHT_COPY } from '../copy';
import { usePrefsSync } from '../prefs-sync';

/** What a signed-in member sees. */
export default function CameraHost({ onSignout }: { onSignout: () => void }) {
  const t = useTexts();
  usePrefsSync();
  return (
    <View style={styles.page}>
      <Button title={t(SIGHT_COPY.signOut)} onPress={onSignout} />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, alignItems: 'center', justifyContent: 'center' } });
