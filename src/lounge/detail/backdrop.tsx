import { memo, useMemo } from 'react';
import { PixelRatio, StyleSheet, useWindowDimensions } from 'react-native';
import { device } from '@/device';
import { backdropPhotoUrl, photoRequest } from '@/kit/photos/photo-address';

/** A picture that fills its parent, asked for at the screen's own size. */
export const LoungeBackdropArt = memo(function LoungeBackdropArt({ url }: { url: string }) {
  const { width } = useWindowDimensions();
  const address = backdropPhotoUrl(url, width * PixelRatio.get());
  const request = useMemo(() => photoRequest(address, 'normal'), [address]);
  const Picture = device().pictures.View;
  return <Picture source={request} resizeMode="cover" style={StyleSheet.absoluteFill} />;
});
