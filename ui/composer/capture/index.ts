export { ScreenCaptureView } from './ScreenCaptureView';
