using Engine;

namespace Duzu.Backend.Api;

/// <summary>The answer codes that clients know.</summary>
public enum ReturnCode { Success = 0, Error = 1, BadParams = 2, BadUrl = 3, Expired = 5, PayloadError = 6, Block = 10, Maintenance = 99 }

/// <summary>A request that can't be served as it is; its code becomes the answer.</summary>
public sealed class ApiException(ReturnCode code, string message) : Exception(message)
{
    public ReturnCode Code => code;
}

/// <summary>Every answer is an envelope whose payload is JSON as text.</summary>
public static class Answers
{
    public static JSONNode Envelope(JSONNode payload, ReturnCode code = ReturnCode.Success, string message = "")
    {
        var envelope = JSONNode.Object();
        envelope["returnCode"] = (int)code;
        envelope["payload"] = payload.ToString();
        envelope["h"] = "1";
        envelope["errorMsg"] = message;
        return envelope;
    }

    /// <summary>Maps a POST route whose handler gives the payload.</summary>
    public static void Post(this IEndpointRouteBuilder routes, string path, Func<ApiCall, JSONNode> handler) =>
        routes.MapPost(path, async (HttpContext context) =>
        {
            var payload = handler(new ApiCall(context, await ReadForm(context.Request)));
            await Write(context, Envelope(payload));
        });

    public static async Task<IFormCollection> ReadForm(HttpRequest request)
    {
        try { return request.HasFormContentType ? await request.ReadFormAsync() : FormCollection.Empty; }
        catch (InvalidDataException exception) { throw new ApiException(ReturnCode.BadParams, exception.Message); }
    }

    private static Task Write(HttpContext context, JSONNode envelope)
    {
        context.Response.ContentType = "application/json; charset=utf-8";
        return context.Response.WriteAsync(envelope.ToString());
    }

    /// <summary>Turns what a handler throws into an answer, so that no request ends without one.</summary>
    public static async Task Guard(HttpContext context, RequestDelegate next)
    {
        try { await next(context); }
        catch (ApiException exception) when (!context.Response.HasStarted)
        {
            await Write(context, Envelope(JSONNode.Object(), exception.Code, exception.Message));
        }
        catch (Exception exception) when (!context.Response.HasStarted && exception is not (OperationCanceledException or BadHttpRequestException))
        {
            context.RequestServices.GetRequiredService<ILogger<Tables>>().LogError(exception, "{Path}", context.Request.Path);
            context.Response.StatusCode = 500;
            await Write(context, Envelope(JSONNode.Object(), ReturnCode.Error, "The server failed"));
        }
    }
}
