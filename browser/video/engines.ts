export { NativeVideo } from './native-video';
export { VlcVideo } from './vlc-video';
