using Engine;

namespace Duzu.Backend.Api;

/// <summary>The answer codes that clients know.</summary>
public enum ReturnCode { Success = 0, Error = 1, BadParams = 2, BadUrl = 3, Expired = 5, PayloadError = 6, Block = 10, NotEnough = 12, Maintenance = 99 }

/// <summary>A request that can't be served as it is; its code becomes the answer, and nothing has changed.</summary>
public sealed class ApiException(ReturnCode code, string message) : Exception(message)
{
    public ReturnCode Code => code;
}

/// <summary>Every answer is an envelope whose payload is JSON as text.</summary>
public static class Answers
{
    public static JSONNode Envelope(JSONNode payload) => Envelope(payload, ReturnCode.Success, "");
    public static JSONNode Envelope(ApiException refusal) => Envelope(JSONNode.Object(), refusal.Code, refusal.Message);

    private static JSONNode Envelope(JSONNode payload, ReturnCode code, string message)
    {
        var envelope = JSONNode.Object();
        envelope["returnCode"] = (int)code;
        envelope["payload"] = payload.ToString();
        envelope["h"] = "1";
        envelope["errorMsg"] = message;
        return envelope;
    }

    public static async Task<IFormCollection> ReadForm(HttpRequest request)
    {
        try { return request.HasFormContentType ? await request.ReadFormAsync() : FormCollection.Empty; }
        catch (InvalidDataException exception) { throw new ApiException(ReturnCode.BadParams, exception.Message); }
    }

    public static Task Write(HttpContext context, JSONNode envelope)
    {
        context.Response.ContentType = "application/json; charset=utf-8";
        return context.Response.WriteAsync(envelope.ToString());
    }

    /// <summary>Turns what a handler throws into an answer, so that no request ends without one.</summary>
    public static async Task Guard(HttpContext context, RequestDelegate next)
    {
        try { await next(context); }
        catch (ApiException refusal) when (!context.Response.HasStarted) { await Write(context, Envelope(refusal)); }
        // Too slow, too long or cut off: the client's trouble, and no failure of the server.
        catch (BadHttpRequestException refusal) when (!context.Response.HasStarted)
        {
            context.Response.StatusCode = refusal.StatusCode;
            await Write(context, Envelope(new ApiException(ReturnCode.BadParams, refusal.Message)));
        }
        catch (Exception exception) when (!context.Response.HasStarted && exception is not OperationCanceledException)
        {
            context.RequestServices.GetRequiredService<ILogger<Routes>>().LogError(exception, "{Path}", context.Request.Path);
            context.Response.StatusCode = 500;
            await Write(context, Envelope(JSONNode.Object(), ReturnCode.Error, "The server failed"));
        }
    }
}
