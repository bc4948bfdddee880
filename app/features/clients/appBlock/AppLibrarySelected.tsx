import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/**
 * Lists the applications that the user has chosen, so that he can take some back. These stay visible and can be chosen
 * again.
 */
export default function AppLibrarySelected({ route }: ScreenProps<'AppLibrarySelected'>) {
  const { blockAppNameList, cb: takeOver } = route.params;
  useHeader({ title: I18n.t('appBlock.selectedApp') });
  const [names] = useState(blockAppNameList);
  const [markedNames, setMarkedNames] = useState(names);
  const mark = (ids: (string | number)[]) => {
    const nextNames = names.filter((name) => ids.includes(name));
    setMarkedNames(nextNames);
    takeOver(nextNames);
  };
  const isLong = names.length > 30;
  return (
    <Screen scroll={!isLong}>
      <MultiSelectList
        items={names}
        idOf={(name) => name}
        marked={markedNames}
        onChange={mark}
        // With `null`, the list scrolls by itself, with nothing above it. With `undefined`, the page scrolls.
        above={isLong ? null : undefined}
      >
        {(name, choice) => <Row title={name} {...choice} />}
      </MultiSelectList>
    </Screen>
  );
}
