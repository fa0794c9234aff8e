/*
 * Lets the library post requests and receive typed answers through a callback.
 */
namespace Vantor.ExposedInterface;

/// <summary>How the live-ops library talks to the server.</summary>
public interface INetworkController
{
    /// <summary>
    /// The callback may be null, when nobody needs the answer.
    /// </summary>
    void PostRequestAsync<T>(string url, Dictionary<string, string> requestParams, Action<IResponsePayload<T>>? callback, bool validateChecksum, bool isJsonNodeParse) where T : class, new();
    bool IsUserOffline();
}

public interface IResponsePayload<out T> where T : class
{
    bool Success { get; }
    int ErrorCode { get; }
    string ErrorMsg { get; }
    /// <summary>
    /// Can be null, so check before use.
    /// </summary>
    T? Payload { get; }
}
