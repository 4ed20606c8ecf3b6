import {stepScreen, type PathwayPage} from '../StepScreen';

export const StrokeStepTwo: PathwayPage = stepScreen({
  title: 'Pre-Treatment NIH',
  step: 1,
  backTarget: 'StrokeSteps',
  next: 'StrokeSteps',
});
export const StrokeStepThree: PathwayPage = stepScreen({
  title: 'Lab/Radiology Ordered',
  step: 2,
  backTarget: 'StrokeSteps',
  next: 'StrokeSteps',
});
export const StrokeStepFive: PathwayPage = stepScreen({
  title: 'Post-Treatment NIH',
  step: 4,
  backTarget: 'StrokeSteps',
  next: 'StrokeSteps',
});
