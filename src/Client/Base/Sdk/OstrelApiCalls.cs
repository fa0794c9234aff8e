using System.Text.Json;
using Duzu;

namespace TW;

public enum ApiErrorCode { not_available, Bad_Params, Not_allowed, Invalid_State, Unexpected_Failure, UnsupportedClient, ConnectionError }

/// <summary>What a server of the maker's says when it fails.</summary>
public sealed class ApiError
{
    public ApiErrorCode errorCode;
    public string errorMessage = "";
    public int httpCode;
}

public static class HttpUtils
{
    /// <summary>The answer's text, or a <see cref="TWException"/>.</summary>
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

/// <summary>Records for servers of the maker's that aren't the game's own.</summary>
public static class OstrelApiCalls
{
    public static Task<string> ostrelPostGenericRequest<T>(T request, string url) where T : class =>
        HttpUtils.sendPostRequest(url, Records.WriteTyped(request));
}
