namespace Duzu;

/// <summary>Tells lost answers from others, for files and all else that comes without an envelope.</summary>
internal static class LostAnswers
{
    /// <summary>Whether nobody has answered, or a gateway in the server's place: no page was asked for.</summary>
    public static bool IsLost(this WebRequest request) => request.IsNetworkError || request.Status is 502 or 503 or 504
        || !request.IsStatusError && request.Answer.GetValueOrDefault("Content-Type", "").StartsWith("text/html", StringComparison.OrdinalIgnoreCase);
}
