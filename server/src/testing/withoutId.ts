/** What is posted without an id, but for our own client to our own server. */
export const WITHOUT_ID = new RegExp(
  `^/(${[
    'accounts/transfer|customers|loyalty/:customerId/adjust|messaging/(send|broadcasts)|schools/:id/bookings/class',
    'stock/(rebucket|write-off)|stockops/(bulk-edit|reorder/orders)|wholesale/(cartons|challans/:id/return)',
    'production/(materials/:id/adjust|orders/:id/(progress|issue|return)|work|job-work/:id/issue)',
  ].join('|')})$`,
);
