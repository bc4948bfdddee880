/*
 * Opens a small menu from a button. The popover hands out its controls through functions: `anchor`
 * receives `open` for the button, and the content receives `close` for its rows. The screen
 * therefore keeps no open state.
 */
import { Button } from '../kit/Button';
import { Popover } from '../kit/Popover';
import { Row } from '../screen/Row';
import { Toast } from '../spare/Toast';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/** Shows a menu that opens beside its button. */
export default function PopoverDemo() {
  // Each text is title, notice and React key at once, so the texts must differ.
  const actions = [words('Rename', '重命名'), words('Remove', '移除')];
  return (
    <DemoScreen title={words('Popover', '气泡')}>
      <Sample>
        <Popover
          anchor={(open) => (
            <Button size="lm" onPress={open}>
              {words('Open', '打开')}
            </Button>
          )}
        >
          {(close) =>
            actions.map((action) => (
              <Row
                key={action}
                title={action}
                arrow={false}
                onPress={() => {
                  Toast.info(action);
                  // A press on a row closes nothing by itself, so the handler has to do it.
                  close();
                }}
              />
            ))
          }
        </Popover>
      </Sample>
    </DemoScreen>
  );
}
