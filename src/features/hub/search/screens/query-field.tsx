import { memo, useEffect, useState } from 'react';
import { useTexts } from '@/foundation';
import { LoungeFindField, type LoungeFindFieldProps } from '@/lounge';
import { FIND_COPY } from '../copy';
import { useQuietValue } from '../quiet-value';

type OwnedProps = 'query' | 'onChangeText' | 'placeholder' | 'clearLabel';

/** The search field with the text in it; the page hears of it when typing pauses. */
export const QueryField = memo(function QueryField({
  onQuery,
  ...field
}: Omit<LoungeFindFieldProps, OwnedProps> & { onQuery: (query: string) => void }) {
  const t = useTexts();
  const [text, setText] = useState('');
  const query = useQuietValue(text);
  useEffect(() => onQuery(query), [onQuery, query]);
  return (
    <LoungeFindField
      {...field}
      query={text}
      onChangeText={setText}
      placeholder={t(FIND_COPY.placeholder)}
      clearLabel={t(FIND_COPY.clear)}
    />
  );
});
