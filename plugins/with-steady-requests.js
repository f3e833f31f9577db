const { withMainApplication } = require("expo/config-plugins");

const START = "  override fun onCreate() {\n    super.onCreate()\n";

/**
 * Android's HTTP client sends a request again by itself when its connection breaks, also one that the server has already carried
 * out: a save without a key would count twice. A request with a body is therefore marked as one that is sent once.
 * It also goes on with a connection that fell silent until the system gives that up, which takes a quarter of an hour. Its pings
 * notice within a minute, which leaves a slow upload its time. Without an end of its own, the first address of the server that
 * does not answer would use up the time for all others.
 * And it has five requests under way at most: reads that get no answer would hold up every save behind them.
 */
const LINES = `    com.facebook.react.modules.network.OkHttpClientProvider.setOkHttpClientFactory(com.facebook.react.modules.network.OkHttpClientFactory {
      com.facebook.react.modules.network.OkHttpClientProvider.createClientBuilder()
        .dispatcher(okhttp3.Dispatcher().apply { maxRequestsPerHost = 20 })
        .connectTimeout(20, java.util.concurrent.TimeUnit.SECONDS)
        .pingInterval(30, java.util.concurrent.TimeUnit.SECONDS)
        .addInterceptor { chain ->
          val request = chain.request()
          val body = request.body
          if (body == null) chain.proceed(request)
          else chain.proceed(request.newBuilder().method(request.method, object : okhttp3.RequestBody() {
            override fun contentType() = body.contentType()
            override fun contentLength() = body.contentLength()
            override fun writeTo(sink: okio.BufferedSink) = body.writeTo(sink)
            override fun isOneShot() = true
          }).build())
        }
        .build()
    })
`;

module.exports = (config) =>
  withMainApplication(config, (modified) => {
    const { contents } = modified.modResults;
    if (!contents.includes(START)) throw new Error("The Android application's start has another form: its requests could be sent twice.");
    if (!contents.includes(LINES)) modified.modResults.contents = contents.replace(START, () => START + LINES);
    return modified;
  });
