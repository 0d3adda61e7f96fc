import { installDevice } from './device';
import { fakeDevice } from './fake-device';

// Some modules read the device while they load; a test installs its own afterwards.
installDevice(fakeDevice());
