import { memo, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { FlatList, type ListRenderItemInfo, Pressable, StyleSheet, Text, View } from 'react-native';
import { Stage } from '../react-native/stage';

const CARDS = 500;
const RAILS = 300;
const CARDS_A_RAIL = 20;

const numbers = (count: number) => Array.from({ length: count }, (_, index) => index);

const Card = memo(function Card({ number }: { number: number }) {
  const [focused, setFocused] = useState(false);
  return (
    <Pressable
      style={[styles.card, focused && styles.focused]}
      onFocus={() => setFocused(true)}
      onBlur={() => setFocused(false)}
    >
      <View style={styles.art} />
      <Text numberOfLines={1} style={styles.text}>
        Card {number}
      </Text>
    </Pressable>
  );
});

const keyOf = (number: number) => String(number);
const drawCard = ({ item }: ListRenderItemInfo<number>) => <Card number={item} />;

function CardRail({ count = CARDS }: { count?: number }) {
  const [data] = useState(() => numbers(count));
  return (
    <FlatList
      horizontal
      data={data}
      renderItem={drawCard}
      keyExtractor={keyOf}
      windowSize={3}
      initialNumToRender={10}
      style={styles.rail}
    />
  );
}

const drawRail = ({ item }: ListRenderItemInfo<number>) => (
  <View style={styles.row}>
    <Text style={styles.text}>Rail {item}</Text>
    <CardRail count={CARDS_A_RAIL} />
  </View>
);

function ManyRails() {
  const [data] = useState(() => numbers(RAILS));
  return <FlatList data={data} renderItem={drawRail} keyExtractor={keyOf} windowSize={3} initialNumToRender={4} />;
}

const PAGES: Record<string, typeof CardRail> = { rail: CardRail, rails: ManyRails };

export function drawTelevisionPage(root: HTMLElement, name: string): void {
  const Page = PAGES[name];
  if (Page)
    createRoot(root).render(
      <Stage>
        <Page />
      </Stage>,
    );
}

const styles = StyleSheet.create({
  row: { height: 280 },
  rail: { overflow: 'visible', flexGrow: 0 },
  card: { width: 240, height: 220, margin: 4, borderWidth: 4, borderColor: 'transparent', borderRadius: 12 },
  focused: { borderColor: 'white' },
  art: { height: 160, borderRadius: 8, backgroundColor: '#26374a' },
  text: { color: 'white', fontSize: 24 },
});
