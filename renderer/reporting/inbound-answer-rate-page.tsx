import { AnswerRateReport } from './answer-rate/answer-rate'
import { WithPbxTimeZone } from './report/with-pbx-time-zone'

export function InboundAnswerRatePage() {
  return <WithPbxTimeZone report="inboundAnswerRate">{pbx => <AnswerRateReport {...pbx} />}</WithPbxTimeZone>
}
