import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { tell } from '#/components/overlay/tell';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import type { WechatShareMessage } from '#/components/share/shareToWechat';
import { useWrite } from '#/core/changes/useWrite';
import { back, currentNav, navigate, reset, type ScreenProps, useBackButton } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { openLink } from '#/platform/links';
import { platformName } from '#/platform/phone';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import { schemeEdition } from '../making/schemeEdition';
import type { SchemeResult } from '../making/schemeRecords';
import { getScheme } from '../making/schemeService';
import { schemesKey } from '../making/useSavedSchemes';
import { fetchSpreadsheet, linkMessage, pageMessage } from './documents';
import { PriceRows } from './PriceRows';
import { QuoteBody } from './QuoteBody';
import { quoteText } from './quoteTexts';
import { SendSheet } from './SendSheet';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

/** Opens the list of the user's quotes. */
const toList = () => {
  const list = { isSecondTime: true, selectTab: 1 };
  if (currentNav()?.routes.some(({ routeName }) => routeName === 'MakeSchemes')) navigate('MakeSchemes', list);
  else reset([{ routeName: 'HomeTabs' }, { routeName: 'MakeSchemes', params: list }]);
};

/**
 * Reads the quote to show. Begins with `givenQuote`, if there is one, and asks the cloud when the user returns to the
 * page: it may be unknown whether a change was stored. After a login no quote is given, and the store has its id.
 */
const useQuote = (givenQuote?: SchemeResult, id?: string | number) => {
  const quoteId = givenQuote?.schemeId ?? (store.getState().app.schemeId || id || '');
  const lastGivenQuote = useRef<SchemeResult>(undefined);
  return useRead(schemesKey('kept', `${quoteId}`), async () => {
    if (givenQuote && lastGivenQuote.current !== givenQuote) {
      lastGivenQuote.current = givenQuote;
      return { success: true, result: givenQuote };
    }
    const { result, ...reply } = await getScheme(quoteId);
    // Only the phone has some of the fields.
    return { ...reply, result: result && { ...givenQuote, ...result } };
  });
};

const openSpreadsheet = async ({ xlsShareUrl }: SchemeResult) => {
  if (!isWebAddress(xlsShareUrl)) throw new Error(quoteText('noDocument'));
  await openLink(xlsShareUrl);
};

/** Shows a finished quote. The user can change it, share it with the customer, and export it as a spreadsheet. */
export default function MSResult({ route }: ScreenProps<'MSResult'>) {
  const { result: givenQuote, id, key, backToMakeSchemeHome = false } = route.params ?? {};
  const { hasPrices, backKeyToList } = schemeEdition();
  const query = useQuote(givenQuote, id);
  const quote = query.data?.result ?? givenQuote;
  const [message, setMessage] = useState<WechatShareMessage>();
  const download = useWrite(fetchSpreadsheet, [], setMessage);
  const openOutside = useWrite(openSpreadsheet, []);

  // From a new quote, the header's arrow leads to the list. In some editions, the phone's back button does so, too.
  const isNew = key === 'MSNameInput';
  useBackButton(backToMakeSchemeHome || (isNew && backKeyToList) ? toList : () => back());
  const onShare = (shownQuote: SchemeResult) => {
    if (shownQuote.shareUrl) setMessage(pageMessage(shownQuote));
    else tell('common.notice', words('cannotShareTip'));
  };
  useHeader({
    title: quoteText('title'),
    onBack: isNew || backToMakeSchemeHome ? toList : undefined,
    right: hasPrices && quote ? { label: words('share'), onPress: () => onShare(quote) } : undefined,
  });
  if (!quote) {
    return (
      <ReadingScreen query={query} failure={quoteText('notOpened')} loading={<Skeleton />}>
        {() => null}
      </ReadingScreen>
    );
  }
  const onShareLink = () => {
    if (quote.xlsShareUrl) setMessage(linkMessage(quote));
    else tell('common.notice', quoteText('noDocument'));
  };
  const onExport = () => {
    if (!hasPrices) return openOutside.run(quote);
    ask({
      title: I18n.t('common.notice'),
      message: words('withFormulas'),
      buttons: [
        { text: words('noFormulas'), onPress: () => download.run(quote, false) },
        { text: words('formulas'), onPress: () => download.run(quote, true) },
      ],
      closeOnBackdrop: true,
    });
  };
  const sharesLink = !hasPrices && platformName === 'android';
  const shareButton = (
    <Button key="share" style={styles.button} onPress={onShareLink}>
      {I18n.t('MakeSchemesIntl.share')}
    </Button>
  );
  const buttons = [
    <Button key="edit" style={styles.button} onPress={() => navigate('MSEdit', { result: quote })}>
      {quoteText('change')}
    </Button>,
    ...(sharesLink ? [shareButton] : []),
    <Button key="export" type="primary" style={styles.button} onPress={onExport}>
      {quoteText('document')}
    </Button>,
  ];
  return (
    <Screen foot={buttons}>
      {/* The user comes back from a login for the prices without a given quote, and then sees them. */}
      <QuoteBody quote={quote} isHidden={hasPrices && givenQuote?.isShowPrice === false} />
      {hasPrices ? <PriceRows quote={quote} /> : null}
      <SendSheet message={message} onClosed={() => setMessage(undefined)} />
      <LoadingModal visible={download.isBusy} txt={words('downloading')} />
    </Screen>
  );
}

// Three buttons fit side by side on a narrow phone.
const styles = StyleSheet.create({ button: { paddingHorizontal: 4 } });
