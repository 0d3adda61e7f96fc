import { View, type ViewProps } from 'react-native';

/** What a dialog says, told by a screen reader as it opens: the focus begins at the answers. */
export const ReadOut = (props: ViewProps) => <View {...props} accessibilityRole="alert" />;
