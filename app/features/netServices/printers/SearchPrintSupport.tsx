import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { space } from '#/components/theme';
import { navigateByName, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { PrinterMakerEntry } from '#/services/cloud/printers';
import { usePrinterMakers } from './cloudPrinterApi';
import { findModels } from './printerModels';

const modelsOf = (makers: PrinterMakerEntry[]) =>
  makers.flatMap(({ name, list = [] }) => list.map(({ model }) => ({ maker: name, model })));

/** Lists all printer models that the cloud supports. The user searches them, and can report a missing one. */
export default function SearchPrintSupport({ route }: ScreenProps<'SearchPrintSupport'>) {
  const words = (key: string) => I18n.t(`SearchPrintSupport.${key}`);
  const { network } = route.params;
  useHeader({ title: words('title') });
  const query = usePrinterMakers();
  const [searchText, search] = useState('');
  const reportMissingModel = () => navigateByName('Suggestion', { network });
  return (
    <Screen
      scroll={false}
      top={<SearchField value={searchText} onChangeText={search} placeholder={words('hint')} style={styles.search} />}
    >
      <Reading query={query} failure={I18n.t('ConfigCloudPrinter.noMakers')}>
        {(makers) => (
          <LongRows
            data={findModels(modelsOf(makers), searchText, ({ maker, model }) => `${maker} ${model}`)}
            keyExtractor={({ maker, model }) => `${maker} ${model}`}
            renderRow={({ maker, model }) => <Row icon="printerNew" title={model} note={maker} />}
            ListEmptyComponent={
              <Empty
                icon="printerNew"
                title={words('none')}
                text={words('noneText')}
                action={words('report')}
                onAction={reportMissingModel}
              />
            }
          />
        )}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({ search: { paddingVertical: space.s } });
