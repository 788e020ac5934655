import { AnswerRate } from './answer-rate/answer-rate'
import { WithPbxTimeZone } from './report/in-pbx-time'

export function InboundAnswerRatePage() {
  return <WithPbxTimeZone report="inboundAnswerRate">{pbx => <AnswerRate {...pbx} />}</WithPbxTimeZone>
}
