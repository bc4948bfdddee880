/*
 * Keeps the place as free text that can be typed or filled from `ColumnPicker`. A confirmed choice
 * overwrites the text, whereas typing leaves the last chosen names alone, so the two can differ.
 */
import { useState } from 'react';
import { Keyboard } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';
import { ColumnPicker } from './ColumnPicker';
import { regionTree } from './regionTable';

/**
 * A page where the user types a place, or chooses it by province, city and district. The place is neither stored nor
 * passed on.
 */
export default function AreaPicker() {
  const t = I18n.t;
  useHeader({ title: '' });
  const [text, setText] = useState('');
  const [chosenNames, setChosenNames] = useState<string[]>([]);
  const [isOpen, setOpen] = useState(false);
  const open = () => {
    // Puts the keyboard away first, as the picker opens at the bottom of the screen.
    Keyboard.dismiss();
    setOpen(true);
  };
  return (
    <Screen>
      <Card>
        <Field label={t('staffCompany.city')}>
          <Input value={text} onChangeText={setText} placeholder={t('staffCompany.typeCity')} />
        </Field>
        <Button onPress={open}>{t('staffCompany.choose')}</Button>
      </Card>
      <ColumnPicker
        isOpen={isOpen}
        title={t('staffCompany.selectCity')}
        tree={regionTree}
        depth={3}
        chosenNames={chosenNames}
        onClose={() => setOpen(false)}
        onConfirm={(path) => {
          // The path may have fewer than three entries, as for a city without districts: `A` and
          // `B` then give `A-B`.
          const names = path.map(({ name }) => name);
          setText(names.join('-'));
          setChosenNames(names);
          // The picker's button only reports the choice, so the sheet has to be closed here.
          setOpen(false);
        }}
      />
    </Screen>
  );
}
