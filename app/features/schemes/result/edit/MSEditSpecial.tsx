import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { TextareaItem } from '#/components/kit/TextareaItem';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { advantageNames, advantagesOf } from '../advantages';
import { quoteText } from '../quoteTexts';

/** A page where the user edits the texts that praise a quote to the customer, one tab for each. `refresh` gets them. */
export default function MSEditSpecial({ route }: ScreenProps<'MSEditSpecial'>) {
  const { refresh } = route.params;
  const before = advantagesOf(route.params);
  const [texts, setTexts] = useState(before);
  const [tab, setTab] = useState(route.params.tab);
  const names = advantageNames();
  const isChanged = names.some(({ value }) => texts[value] !== before[value]);
  useHeader({ title: quoteText('advantages'), onBack: useWayBack(route, isChanged) });
  const onSave = () => {
    refresh(texts);
    back(route);
  };
  return (
    <Screen
      foot={
        <Button type={isChanged ? 'primary' : undefined} onPress={onSave}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      <Card>
        <Segments options={names} value={tab} onChange={setTab} />
        <TextareaItem
          key={tab}
          value={texts[tab]}
          onChange={(text) => setTexts({ ...texts, [tab]: text })}
          rows={6}
          autoHeight
        >
          {names.find(({ value }) => value === tab)?.label}
        </TextareaItem>
      </Card>
    </Screen>
  );
}
