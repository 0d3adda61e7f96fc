import { memo, useMemo } from 'react';
import { PixelRatio, StyleSheet, useWindowDimensions } from 'react-native';
import { device } from '@/device';
import { backdropPhotoUrl, photoRequest } from '@/kit/photos/photo-address';
import { usePhotoSource } from '@/kit/photos/photo-source';

/** A picture that fills its parent, asked for at the screen's own size. */
export const LoungeBackdropArt = memo(function LoungeBackdropArt({ url }: { url: string }) {
  const { width } = useWindowDimensions();
  const { source, fail } = usePhotoSource(url);
  const address = source && backdropPhotoUrl(source, width * PixelRatio.get());
  const request = useMemo(() => address && photoRequest(address, 'normal'), [address]);
  const Picture = device().pictures.View;
  return request ? (
    <Picture source={request} resizeMode="cover" style={StyleSheet.absoluteFill} onError={fail} />
  ) : null;
});
