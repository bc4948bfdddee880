/*
 * Shows one web page under a header, and a picture with a text in its place if it can't be loaded.
 * Callers give the title and address; `films` is passed on to the web view as it is.
 */
import { useHeader } from '#/components/header/useHeader';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { backFromPage } from '#/components/web/backFromPage';
import { CommonWebView2 } from '#/components/web/CommonWebView2';
import { tryLater } from '#/core/text/tryLater';

type Props = {
  title: string;
  url: string;
  /** Shown if the page can't be loaded. */
  failure?: string;
  /** Films start without a tap. */
  films?: boolean;
};

/** A web page to read. */
export function ArticlePage({ title, url, failure = tryLater(), films }: Props) {
  useHeader({ title, onBack: backFromPage });
  // The failure screen is handed over ready-made, and `CommonWebView2` decides when to show it.
  const picture = <Picture source={getImage('noResult')} style={{ width: 160 }} />;
  return (
    <CommonWebView2
      webUrl={url}
      films={films}
      failure={
        <Screen>
          <Empty bare picture={picture} title={failure} />
        </Screen>
      }
    />
  );
}
