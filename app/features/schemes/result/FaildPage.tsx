import { useHeader } from '#/components/header/useHeader';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';
import { quoteText } from './quoteTexts';

/** Tells that the cloud hasn't answered a request for a quote. The user's answers are still there. */
export default function FaildPage() {
  useHeader({ title: I18n.t('common.noAccess3'), subtitle: quoteText('title') });
  return (
    <Screen>
      <Empty
        picture={<Picture source={getImage('noResult')} style={{ width: 160 }} />}
        title={I18n.t('common.failedForNow')}
      />
    </Screen>
  );
}
