import { useSelector } from 'react-redux';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { FeedbackLine } from '../shared/FeedbackLine';
import { HomeTools } from '../shared/HomeTools';
import { TabTitle } from '../shared/TabTitle';
import { useHomeNetwork } from '../shared/useHomeNetwork';
import { Banners } from './Banners';
import { FindHome } from './FindHome';
import { helpItems, onHelpToolPress } from './help';
import { useServiceTools } from './useServiceTools';

/** Shows banners, and rows that open help on the web. */
const Help = () => (
  <>
    <Banners />
    <Rows>
      {helpItems.map((item) => (
        <Row
          key={item.key}
          icon={item.icon}
          iconColor={item.color}
          title={I18n.t(`homeService.${item.key}`)}
          note={I18n.t(`homeService.${item.key}Tips`)}
          onPress={() => onHelpToolPress(item)}
        />
      ))}
    </Rows>
  </>
);

function Tools({ network }: { network?: NetworkRecord }) {
  const tools = useServiceTools(network);
  return (
    <>
      <Card title={I18n.t('homeService.tools')}>
        <HomeTools tools={tools} />
      </Card>
      <FeedbackLine text={I18n.t('homeService.feedbackTips')} source="服务" />
    </>
  );
}

/** The tab with help, and with tools that look after the home. */
export default function Services() {
  const isSignedIn = useSelector(({ app }: StoreState) => !!app.nimboAuth);
  const network = useHomeNetwork();
  return (
    <Screen top={<TabTitle title={I18n.t('homeTab.service')} home={network} />}>
      {isSignedIn && !network ? <FindHome /> : null}
      <Help />
      <Tools network={network} />
    </Screen>
  );
}
