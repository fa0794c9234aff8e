using System.Buffers;
using System.Text;

namespace Duzu.Backend.Api;

/// <summary>The answer codes that clients know.</summary>
public enum ReturnCode { Success = 0, Error = 1, BadParams = 2, BadUrl = 3, Expired = 5, PayloadError = 6, Block = 10, NotEnough = 12, Maintenance = 99 }

/// <summary>A request that can't be served as it is; its code becomes the answer, and nothing has changed.</summary>
public sealed class ApiException(ReturnCode code, string message) : Exception(message)
{
    public ReturnCode Code => code;
}

/// <summary>Writes answers: each is an envelope whose payload is JSON as text.</summary>
public static class Answers
{
    public static async Task<IFormCollection> ReadForm(HttpRequest request)
    {
        try { return request.HasFormContentType ? await request.ReadFormAsync() : FormCollection.Empty; }
        catch (InvalidDataException exception) { throw new ApiException(ReturnCode.BadParams, exception.Message); }
    }

    /// <summary>
    /// The bytes of the answer that this thread writes. They are used again for the next one: long answers, as texts, would fill the memory faster than it's
    /// cleared.
    /// </summary>
    [ThreadStatic]
    private static ArrayBufferWriter<byte>? text_;

    public static Task Write(HttpContext context, ApiException refusal, PurseBalances? purse = null) =>
        Write(context, JSONNode.Object(), purse, refusal.Code, refusal.Message);

    /// <param name="context">The request that is answered.</param>
    /// <param name="payload">The answer.</param>
    /// <param name="purse">What the player has now; null when nobody is signed in.</param>
    /// <param name="code">The answer's code, which clients know.</param>
    /// <param name="message">The reason why there is no answer.</param>
    public static async Task Write(HttpContext context, JSONNode payload, PurseBalances? purse = null,
        ReturnCode code = ReturnCode.Success, string message = "")
    {
        var rest = JSONNode.Object();
        (rest["returnCode"], rest["h"], rest["errorMsg"]) = ((int)code, "1", message);
        if (purse != null) rest["purse"] = Records.ToNode(purse);
        var text = text_ ??= new();
        text.ResetWrittenCount();
        text.Write("{\"payload\":\""u8);
        payload.WriteQuoted(text);
        text.Write("\","u8);
        Encoding.UTF8.GetBytes(rest.ToString().AsSpan(1), text);
        (context.Response.ContentType, context.Response.ContentLength) = ("application/json; charset=utf-8", text.WrittenCount);
        context.Response.BodyWriter.Write(text.WrittenSpan);
        await context.Response.BodyWriter.FlushAsync();
    }

    /// <summary>Turns what a handler throws into an answer, so that no request ends without one.</summary>
    public static async Task Guard(HttpContext context, RequestDelegate next)
    {
        try { await next(context); }
        catch (ApiException refusal) when (!context.Response.HasStarted) { await Write(context, refusal); }
        // Too slow, too long or cut off: the client's trouble, and no failure of the server.
        catch (BadHttpRequestException refusal) when (!context.Response.HasStarted)
        {
            context.Response.StatusCode = refusal.StatusCode;
            await Write(context, new ApiException(ReturnCode.BadParams, refusal.Message));
        }
        catch (Exception exception) when (!context.Response.HasStarted && exception is not OperationCanceledException)
        {
            context.RequestServices.GetRequiredService<ILogger<Routes>>().LogError(exception, "{Path}", context.Request.Path);
            context.Response.StatusCode = 500;
            await Write(context, new ApiException(ReturnCode.Error, "The server failed"));
        }
    }
}
