export { ScreenCaptureView } from './capture/ScreenCaptureView';
