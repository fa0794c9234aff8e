using System.Security.Cryptography;
using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>
/// Calls to the server. Each returns at once; its callback comes on the main thread, once, whatever happened, unless the player's session has ended.
/// Nothing is tried again here. For what a player asks, <see cref="Server.Call{T}"/> is the short way.
/// </summary>
public sealed partial class NetworkController : AbstractController<NetworkController>, INetworkController
{
    protected override bool BelongsToDevice => true;

    public const int RETURN_CODE_SUCCESS = 0, RETURN_CODE_ERROR = 1, RETURN_CODE_BAD_PARAMS = 2, RETURN_CODE_BAD_URL = 3, RETURN_CODE_BAD_CHECKSUM = 4,
        RETURN_CODE_EXPIRED = 5, RETURN_CODE_PAYLOAD_ERROR = 6, RETURN_CODE_HOST_UNREACHABLE = 7, RETURN_CODE_BAD_RESPONSE = 8,
        RETURN_CODE_ATTEMPTED_HACK = 9, RETURN_CODE_BLOCK = 10, RETURN_CODE_PARSING_ERROR = 11, RETURN_CODE_MAINTENANCE = 99;

    /// <param name="requestParams">Form fields; none may be null. Gets the device's own fields added.</param>
    /// <param name="validateChecksum">Whether an answer without a digest counts as a failure.</param>
    /// <param name="isJsonNodeParse">Whether the payload is also read through its Deserialize(JSONNode).</param>
    /// <param name="patience">Seconds without a word from the server after which the call fails.</param>
    public void PostRequestAsync<T>(string url, Dictionary<string, string> requestParams, Action<ResponsePayload<T>>? callback = null,
        bool validateChecksum = true, bool isJsonNodeParse = true, float patience = 60) where T : class, new() =>
        _ = Serve(() => getPostRequestParams(url, requestParams), requestParams.GetValueOrDefault("pid"), callback, validateChecksum, isJsonNodeParse,
            patience);

    void INetworkController.PostRequestAsync<T>(string url, Dictionary<string, string> requestParams, Action<IResponsePayload<T>>? callback,
        bool validateChecksum, bool isJsonNodeParse) =>
        PostRequestAsync(url, requestParams, callback, validateChecksum, isJsonNodeParse);

    private static async Task Serve<T>(Func<WebRequest> build, string? pid, Action<ResponsePayload<T>>? callback, bool validateChecksum, bool isJsonNodeParse,
        float patience) where T : class, new()
    {
        try
        {
            var session = PlayerSession.Current;
            using var request = build();
            request.Timeout = patience;
            var answer = await Ask<T>(request, session, pid, validateChecksum, isJsonNodeParse);
            callback?.Invoke(answer);
        }
        catch (OperationCanceledException) { }
        catch (Exception exception) { TWLogger.LogException(exception); }
    }

    internal static WebRequest getPostRequestParams(string url, Dictionary<string, string> requestParams)
    {
        CountStart("http_request", url);
        TWLogger.Log($"NetworkController: PostRequest {url}");
        requestParams["duid"] = DuzuCache.Duid;
        requestParams["installOS"] = Utils.GetInstallOs();
        try
        {
            var ordinal = ExperimentController.Variant(ExperimentNames.DUZU_CHECKSUM_NEW_LOGIC_TEMP) == 2;
            var fields = requestParams.OrderBy(field => field.Key, ordinal ? StringComparer.Ordinal : StringComparer.CurrentCulture).ToList();
            if (fields.Find(field => field.Value == null) is { Key: { } missing }) throw new ArgumentNullException(missing, "A form field has no value");
            fields.Add(new("h", createChecksum(fields)));
            return WebRequest.Post(url, fields);
        }
        catch (Exception)
        {
            TWLogger.Log($"url :{url}");
            foreach (var (key, value) in requestParams) TWLogger.Log($"key :{key} val {(IsSecret(key) ? "" : value)}");
            throw;
        }
    }

    /// <summary>Whether a field mustn't be logged. "code" and "code_verifier" belong to a sign-in at a provider.</summary>
    private static bool IsSecret(string key) =>
        key is "code" or "code_verifier" || key.Contains("token", StringComparison.OrdinalIgnoreCase)
            || key.Contains("password", StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// The checksum that the server compares with its own: the SHA-1 of the plain fields, with a question mark for each letter that isn't ASCII.
    /// </summary>
    internal static string createChecksum(IEnumerable<KeyValuePair<string, string>> fields)
    {
        var text = string.Join('&', fields.Select(field => $"{field.Key}={field.Value}"));
        return Convert.ToHexStringLower(SHA1.HashData([.. text.Select(c => c < 128 ? (byte)c : (byte)'?')]));
    }

    /// <summary>Sends a GET request, with no headers but these, to a service whose answers have no envelope.</summary>
    public static async Task<ResponsePayload<T>> GetRequestAsync<T>(string url, Dictionary<string, string> requestHeaders) where T : class, new()
    {
        CountStart("http_request_get", url);
        TWLogger.Log($"NetworkController: GetRequest {url}");
        using var request = WebRequest.Get(url);
        foreach (var (name, value) in requestHeaders) _ = request.Header(name, value);
        return await Ask<T>(request, PlayerSession.Current, null, validateChecksum: false, isJsonNodeParse: false);
    }

    private static void CountStart(string kingdom, string url) =>
        TW.StatsController.CountV2("debug", 1, kingdom, "initiate", url, Network.Reachability.ToString());
}
