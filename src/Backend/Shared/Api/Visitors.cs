using System.Net;

namespace Duzu.Backend.Api;

/// <summary>Answers only the game itself: any page that a player visits can reach this machine's ports by their browser.</summary>
internal static class Visitors
{
    public static Task Check(HttpContext context, RequestDelegate next)
    {
        var (request, origin) = (context.Request, context.Request.Headers.Origin);
        // A page could let a host name of its own lead here, and would then pass for one of ours.
        if (IsThisMachine(request.Host.Host) && (origin.Count == 0 || origin == $"{request.Scheme}://{request.Host}")) return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return Task.CompletedTask;
    }

    private static bool IsThisMachine(string host) => host == "localhost" || IPAddress.TryParse(host, out var address) && IPAddress.IsLoopback(address);
}
