import { StyleSheet, View } from 'react-native';
import { StyledText } from '@/kit';
import type { Showing } from '@/player/engine/showing.types';

const styles = StyleSheet.create({ block: { flex: 1 } });

export function TitleBlock({ showing: { title, subtitle } }: { showing: Pick<Showing, 'title' | 'subtitle'> }) {
  return (
    <View style={styles.block}>
      <StyledText variant="mediaHeading" numberOfLines={1}>
        {title}
      </StyledText>
      {subtitle ? (
        <StyledText variant="mediaCaption" muted numberOfLines={1}>
          {subtitle}
        </StyledText>
      ) : null}
    </View>
  );
}
