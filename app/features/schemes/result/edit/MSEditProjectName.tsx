import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { validateName } from '#/model/validateName';
import { schemeEdition } from '../../making/schemeEdition';
import { quoteText } from '../quoteTexts';

/** A page where the user renames a quote. `refresh` gets the new name. */
export default function MSEditProjectName({ route }: ScreenProps<'MSEditProjectName'>) {
  const { projectName, refresh } = route.params;
  const { longestName, checksName } = schemeEdition();
  const [name, setName] = useState(projectName);
  const [isChecked, setChecked] = useState(false);
  const newName = name.trim();
  const refusal = checksName ? validateName(newName, 'scheme').message : '';
  useHeader({ title: quoteText('name') });
  const onSave = () => {
    setChecked(true);
    if (refusal) return;
    refresh(newName);
    back(route);
  };
  return (
    <Screen
      foot={
        <Button type={name === projectName ? undefined : 'primary'} onPress={onSave}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      <Card>
        <Field
          label={quoteText('newName')}
          help={quoteText('nameRule')}
          error={refusal && (isChecked || name) ? refusal : undefined}
        >
          <Input
            value={name}
            onChangeText={(text) => text.length <= longestName && setName(text)}
            autoFocus
            clear
            onSubmitEditing={onSave}
          />
        </Field>
      </Card>
    </Screen>
  );
}
