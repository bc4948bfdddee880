// Each registers itself. Notices of the same age stand in this order.
import './bridgeConflict';
import './bridgeRadar';
import './deliveryReport';
import './deviceConflict';
import './deviceOffline';
import './firmwareUpdate';
import './handOver';
import './switchManagement';
import './smartCheck';
