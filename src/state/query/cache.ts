// All other files import the query library from here.
export type {
  FetchQueryOptions,
  InfiniteData,
  Query,
  QueryCacheNotifyEvent,
  QueryKey,
} from '@tanstack/react-query';
export {
  defaultScheduler,
  dehydrate,
  focusManager,
  hydrate,
  InfiniteQueryObserver,
  notifyManager,
  onlineManager,
  QueryCache,
  QueryClient,
  QueryClientProvider,
  QueryObserver,
  queryOptions,
  timeoutManager,
  useMutation,
  useQueryClient,
} from '@tanstack/react-query';
