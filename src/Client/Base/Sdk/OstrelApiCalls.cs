using System.Text.Json;
using Duzu;

namespace TW;

public enum ApiErrorCode { not_available, Bad_Params, Not_allowed, Invalid_State, Unexpected_Failure, UnsupportedClient, ConnectionError }

/// <summary>The error that a server of the game's maker answers with.</summary>
public sealed class ApiError
{
    public ApiErrorCode errorCode;
    public string errorMessage = "";
    public int httpCode;
}

public static class HttpUtils
{
    /// <summary>Posts a text and returns the answer's text. Throws a <see cref="TWException"/> when that fails.</summary>
    public static async Task<string> sendPostRequest(string url, string data)
    {
        using var post = WebRequest.Post(url, data);
        await post;
        if (post.Error.Length == 0) return post.Text;
        var failure = $"At HttpUtils : Post request to url {url} Failed WebException :";
        if (post.IsNetworkError) throw new TWException(failure + post.Error, null, new()
        {
            errorCode = ApiErrorCode.ConnectionError, errorMessage = "connection Failure", httpCode = 404,
        });
        var detail = post.Text.Length > 0 ? post.Text : post.Error;
        TWLogger.error("OstrelUtils", "Error occured, data  " + detail);
        throw new TWException(failure + detail, null, Read(post.Text));
    }

    private static ApiError? Read(string text)
    {
        try { return Records.Read<ApiError>(text); }
        catch (JsonException) { return null; }
    }
}

/// <summary>Sends records to those servers of the game's maker that aren't the game's own.</summary>
public static class OstrelApiCalls
{
    public static Task<string> ostrelPostGenericRequest<T>(T request, string url) where T : class =>
        HttpUtils.sendPostRequest(url, Records.WriteTyped(request));
}
