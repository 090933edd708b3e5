/** Reports for the statistics whether a question was confirmed or cancelled. Returns the question itself. */
export function countAnswer<Answer>(
  question: Promise<Answer>,
  report: (how: 'confirm' | 'cancel') => unknown,
) {
  question.then(
    () => report('confirm'),
    (leftBy) => leftBy === 'cancel' && report('cancel'),
  )
  return question
}
