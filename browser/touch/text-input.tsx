import type { Ref } from 'react';
import type { TextInput as NativeTextInput, TextInputProps } from 'react-native';
import { TextInput as PlainTextInput, StyleSheet } from 'react-native-web';
import { showKeyboard } from '../react-native/remote/keyboard';
import { FACE } from '../react-native/typeface';

type Props = TextInputProps & { ref?: Ref<NativeTextInput>; hasTVPreferredFocus?: boolean };

/** A touched field is edited at once; one that only asks for the remote's focus leaves the keyboard closed. */
export function TextInput({ hasTVPreferredFocus: _preferred, onFocus, onBlur, style, ...props }: Props) {
  return (
    <PlainTextInput
      {...props}
      style={[styles.face, style]}
      onFocus={(event: never) => {
        showKeyboard(true);
        onFocus?.(event);
      }}
      onBlur={(event: never) => {
        showKeyboard(false);
        onBlur?.(event);
      }}
    />
  );
}

const styles = StyleSheet.create({
  face: { fontFamily: FACE, outlineStyle: 'none', textOverflow: 'ellipsis' } as never,
});
