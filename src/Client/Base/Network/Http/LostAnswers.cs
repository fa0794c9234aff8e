namespace Duzu;

/// <summary>Tells lost answers from others, for files and all else that comes without an envelope.</summary>
internal static class LostAnswers
{
    /// <summary>
    /// Whether the server itself hasn't answered: nobody has, or a gateway in its place. A web page is a gateway's, as nobody asks for one.
    /// </summary>
    public static bool IsLost(this WebRequest request) => request.IsNetworkError || request.Status is 502 or 503 or 504
        || !request.IsStatusError && request.Answer.GetValueOrDefault("Content-Type", "").StartsWith("text/html", StringComparison.OrdinalIgnoreCase);
}
