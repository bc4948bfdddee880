import { paged } from '../cloudWorld';
import { type CloudAsk, Refusal, route } from '../routes';
import { DAY } from '../site/make';
import type { Doc } from '../world';

/** The quotes that an account has saved. */
const schemes = ({ world, account, origin }: CloudAsk): Doc[] => {
  account.documents.schemes ??= ['Harbor hotel, 24 rooms', 'Office floor, 60 desks'].map((projectName, i) => ({
    schemeId: world.nextId(),
    projectName,
    createTime: world.clock.now() - (i + 1) * 3 * DAY,
    sceneType: i ? 'SMB' : 'HOTEL',
    shareUrl: `${origin}/pages/#/caseCenter`,
    xlsShareUrl: `${origin}/pages/#/caseCenter`,
  }));
  return account.documents.schemes;
};

route('POST', '/cauthscheme/scheme/list', (ask) => {
  const list = schemes(ask);
  return { list: paged(list, ask.query, 10), count: list.length };
});

route('POST', '/cauthscheme/scheme/delete', (ask) => {
  const list = schemes(ask);
  const at = list.findIndex(({ schemeId }) => `${schemeId}` === `${ask.body.id}`);
  if (at < 0) throw new Refusal(404, 'The scheme does not exist');
  list.splice(at, 1);
  return {};
});

route('POST', '/cauthscheme/demoScheme/getAppEntrance', () => ({ data: { title: 'Schemes' } }));
