import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askBefore } from '#/components/overlay/askBefore';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { nameOf } from '../../making/SavedRow';
import { schemeEdition } from '../../making/schemeEdition';
import type { SchemeDeviceRow } from '../../making/schemeRecords';
import { schemesKey } from '../../making/useSavedSchemes';
import { type Advantages, advantageNames, advantagesOf } from '../advantages';
import { isSame, storeQuote } from '../quoteChanges';
import { addRows, changeRows, isOwnRow } from '../quoteRows';
import { quoteText } from '../quoteTexts';
import { EditRow } from './EditRow';

/** A page where the user edits a quote: its name, its advantages and its devices. Nothing is stored until he saves. */
export default function MSEdit({ route }: ScreenProps<'MSEdit'>) {
  const { result, key } = route.params;
  const { hasOwnRows } = schemeEdition();
  const [quote, setQuote] = useState(result);
  const [tab, setTab] = useState<keyof Advantages>('wirelessSchemeFeatures');
  const isChanged = !isSame(quote, result);
  useHeader({ title: quoteText('edit'), onBack: useWayBack(route, isChanged) });

  const [earlierSave] = useState({});
  const save = useWrite(
    () => storeQuote(result, quote, false, earlierSave),
    schemesKey(),
    (storedQuote) => {
      toast.success(I18n.t('makeSchemes.editTips2'));
      // If the list has opened this page, there is no page of the quote to return to.
      if (key === 'MakeSchemes') replace('MSResult', { result: storedQuote });
      else navigate('MSResult', { result: storedQuote });
    },
  );
  const putRow = (row: SchemeDeviceRow) =>
    setQuote((currentQuote) => changeRows(currentQuote, (otherRow) => (otherRow.index === row.index ? row : otherRow)));
  const removeRow = ({ index }: SchemeDeviceRow) =>
    askBefore({ title: I18n.t('common.notice'), message: I18n.t('makeSchemes.removeRow') }, () =>
      setQuote((currentQuote) => changeRows(currentQuote, (row) => (row.index === index ? undefined : row))),
    );
  const editRow = (row: SchemeDeviceRow) => {
    if (!isOwnRow(row)) return navigate('MSEditPlace', { item: row, refresh: putRow });
    navigate('MSEditSpecialSelf', { itemData: row, refresh: (rows) => rows.forEach(putRow) });
  };
  const onAdd = () =>
    navigate('MSEditSpecialSelf', {
      refresh: (rows) => setQuote((currentQuote) => (rows.length ? addRows(currentQuote, rows) : currentQuote)),
    });

  const texts = advantagesOf(quote);
  const rows = [...quote.devices, ...((hasOwnRows && quote.selfdefine_devices) || [])];
  return (
    <Screen
      foot={
        <Button type={isChanged ? 'primary' : undefined} onPress={() => save.run()}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      <Rows
        title={quoteText('name')}
        // A new name often means another customer.
        note={quote.projectName === result.projectName ? undefined : I18n.t('makeSchemes.linkFollows')}
      >
        <Row
          title={nameOf(quote)}
          onPress={() =>
            navigate('MSEditProjectName', {
              projectName: quote.projectName ?? '',
              refresh: (projectName) => setQuote((currentQuote) => ({ ...currentQuote, projectName })),
            })
          }
        />
      </Rows>
      <Card
        title={quoteText('advantages')}
        more={I18n.t('common.edit')}
        onMore={() =>
          navigate('MSEditSpecial', {
            ...texts,
            tab,
            refresh: (next) => setQuote((currentQuote) => ({ ...currentQuote, ...next })),
          })
        }
      >
        <Segments options={advantageNames()} value={tab} onChange={setTab} />
        <Text style={type.text}>{texts[tab] || I18n.t('makeSchemes.noAdvantage')}</Text>
      </Card>
      <Rows title={quoteText('devices')}>
        {rows.map((row) => (
          <EditRow
            key={row.index}
            row={row}
            onSelect={() => putRow({ ...row, selected: !row.selected })}
            onEdit={() => editRow(row)}
            onRemove={() => removeRow(row)}
          />
        ))}
        {hasOwnRows ? (
          <Row icon="plus-circle" title={I18n.t('makeSchemes.addOwn')} onPress={onAdd} arrow={false} />
        ) : null}
      </Rows>
      {/* Covers the form: changes made now would not be stored. */}
      <LoadingModal visible={save.isBusy} txt={I18n.t('makeSchemes.saving')} />
    </Screen>
  );
}
