namespace Duzu;

/// <summary>Finds out whether an answer was lost, for files and all else that comes without an envelope.</summary>
internal static class LostAnswers
{
    /// <summary>
    /// Whether no answer came from the server itself: there was none, or only a gateway's. A web page counts as a gateway's, since the game never asks for
    /// one.
    /// </summary>
    public static bool IsLost(this WebRequest request) => request.IsNetworkError || request.Status is 502 or 503 or 504
        || !request.IsStatusError && request.Answer.GetValueOrDefault("Content-Type", "").StartsWith("text/html", StringComparison.OrdinalIgnoreCase);
}
