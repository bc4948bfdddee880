import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

/** What the tab with the cloud's articles is called: users get one of two names, to see which one they like. */
export const contentLabel = (): string =>
  I18n.t(store.getState().app.commonABTest?.tabBarLabel === 'A' ? 'home.content' : 'home.discovery');
