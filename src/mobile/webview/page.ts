import { startPicker } from './picker.ts';

startPicker();
