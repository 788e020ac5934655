import { AnswerRate } from './answer-rate/answer-rate'
import { InPbxTime } from './report/in-pbx-time'

export function InboundAnswerRatePage() {
  return <InPbxTime report="inboundAnswerRate">{pbx => <AnswerRate {...pbx} />}</InPbxTime>
}
