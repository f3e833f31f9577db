/** As in `other-tabs.ts`. */
export function shareWithTabs<News>(name: string, hear: (news: News) => void): (news: News) => void {
  // A channel does not hear what it posts itself, only what others post.
  const tabs = new BroadcastChannel(name);
  tabs.onmessage = ({ data }: MessageEvent<News>) => hear(data);
  return (news) => tabs.postMessage(news);
}
