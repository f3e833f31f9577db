/** Gives the function that tells something to the application's other tabs, which hear it under the same name. A phone has none. */
export function shareWithTabs<News>(_name: string, _hear: (news: News) => void): (news: News) => void {
  return () => undefined;
}
