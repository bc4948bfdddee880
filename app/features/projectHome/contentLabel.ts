import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

/** The name of the tab with the cloud's articles. Users get one of two names, to see which they like. */
export const contentLabel = (): string =>
  I18n.t(store.getState().app.commonABTest?.tabBarLabel === 'A' ? 'home.content' : 'home.discovery');
