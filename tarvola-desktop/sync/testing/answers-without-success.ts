/** How often a request is sent that the cloud answers with such a status, and what its failure then says. */
export const answersWithoutSuccess = [
  { status: 503, requests: 2, text: 'server. Status: 503 Service Unavailable.' },
  { status: 504, requests: 1, text: 'server. Status: 504 Gateway Timeout.' },
  { status: 404, requests: 1, text: 'client. Status: 404 Not Found.' },
  { status: 300, requests: 1, text: 'other status. Status: 300 Multiple Choices.' },
];
