import { View } from 'react-native';
import { useTexts } from '@/foundation';
import { Button, Page, StyledText } from '@/kit';
import type { SigninWays } from '@/shell/launch/launch-router';
import { SIGNIN_COPY } from '@/shell/signin/copy';
import { CredentialFields, useSignInForm } from '@/shell/signin/credential-form';

export default function SigninPage({ onCredentials, storedSignin }: SigninWays) {
  const t = useTexts();
  const form = useSignInForm(onCredentials, storedSignin);
  return (
    <Page edges={['top', 'bottom', 'left', 'right']}>
      <View style={{ padding: 16, gap: 12 }}>
        <CredentialFields
          handle={form.handle}
          secret={form.secret}
          onHandle={form.setHandle}
          onSecret={form.setSecret}
          onSubmit={form.submit}
        />
        <Button title={t(SIGNIN_COPY.signIn)} disabled={!form.ready} onPress={() => void form.submit()} />
        {form.error ? <StyledText>{form.error}</StyledText> : null}
      </View>
    </Page>
  );
}
