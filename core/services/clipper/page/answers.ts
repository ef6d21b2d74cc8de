// Stands in until its readers call `settleHtml`.
export { showAnswers } from '../../../../common/html/answers';
