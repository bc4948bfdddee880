import { render } from '@testing-library/react-native';
import { getCreateNetTime, setCreateNetUuid } from '#/core/telemetry/creationRun';
import PrePareNetTunnel from './PrePareNetTunnel';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

test('how long a project elsewhere takes is counted from its own first step', () => {
  const earlier = Date.now() - 3600000;
  setCreateNetUuid(earlier);
  render(<PrePareNetTunnel route={{ key: 'tunnel', name: 'PrePareNetTunnel', params: undefined }} />);
  expect(getCreateNetTime()).toBeGreaterThan(earlier);
});
