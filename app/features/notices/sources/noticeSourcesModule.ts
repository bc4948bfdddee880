// Each source registers itself. Notices of the same age are shown in this order.
import './bridgeConflict';
import './bridgeRadar';
import './deliveryReport';
import './deviceConflict';
import './deviceOffline';
import './firmwareUpdate';
import './handOver';
import './switchManagement';
import './smartCheck';
