import { Urls } from '#/core/constants/Urls';
import { navigate } from '#/core/navigation';
import type { EventRecord } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';

/** A picture that the cloud's editors show. `img` and `url` may be paths on the cloud. */
export type Banner = { index: number; img: string; title?: string; url?: string };

/** Returns the full address of a banner's picture or page. */
export const addressOf = (path: string, base = Urls.nimbo4) => (!path || path.startsWith('http') ? path : base + path);

/** Opens the page that a banner leads to. */
export const _navigateToAd = <A>(banner: Banner, _navigation: unknown, event: EventRecord<A>): void => {
  trackEvent(event, undefined, banner);
  navigate('OvraViewCommon', { title: banner.title, url: addressOf(banner.url ?? '') });
};
