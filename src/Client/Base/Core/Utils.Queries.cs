namespace Duzu;

/// <summary>The parameters of links. Services write them differently, and each has its own reader.</summary>
public static partial class Utils
{
    /// <summary>Reads a link's parameters, trimmed but not decoded. Of several with the same name the last one counts.</summary>
    public static Dictionary<string, string> ParseQueryString(string? queryUri)
    {
        var found = new Dictionary<string, string>();
        queryUri = queryUri?.TrimStart('?');
        if (string.IsNullOrWhiteSpace(queryUri))
        {
            TWLogger.Log(" Warning: No query parameters found.");
            return found;
        }
        foreach (var piece in queryUri.Split('&'))
            if (piece.IndexOf('=') is > 0 and var cut && piece[..cut].Trim() is { Length: > 0 } key) found[key] = piece[(cut + 1)..].Trim();
        return found;
    }

    /// <summary>Reads parameters exactly as they are written. Of several with the same name the last one counts.</summary>
    public static Dictionary<string, string> ParseQueryParams(string query)
    {
        var found = new Dictionary<string, string>();
        foreach (var piece in query.Split('&'))
            if (piece.IndexOf('=') is >= 0 and var cut) found[piece[..cut]] = piece[(cut + 1)..];
        return found;
    }

    /// <summary>
    /// Reads and decodes a link's parameters, from its query or, without one, from its fragment. Of several with the same name the first one counts.
    /// </summary>
    public static Dictionary<string, string> ParseQueryParamsFromUrl(string? url)
    {
        var found = new Dictionary<string, string>();
        foreach (var piece in (After(url?.Split('#')[0], '?') ?? After(url, '#') ?? "").Split('&'))
            if (piece.IndexOf('=') is > 0 and var cut) found.TryAdd(DecodeURL(piece[..cut]), DecodeURL(piece[(cut + 1)..]));
        return found;
    }

    /// <summary>
    /// Reads and decodes the parameters of a sign-in's answer, from its query and its fragment. Where both have a name, the query's value counts.
    /// </summary>
    public static Dictionary<string, string> ParseParams(string? url)
    {
        var found = ParseQueryParamsFromUrl(url);
        foreach (var piece in (After(url, '#') ?? "").Split('&'))
            if (piece.Split('=', 2) is var parts && parts[0] != "") found.TryAdd(DecodeURL(parts[0]), parts.Length > 1 ? DecodeURL(parts[1]) : "");
        return found;
    }

    /// <summary>What follows a mark in an address; null when nothing does.</summary>
    private static string? After(string? url, char mark) => url != null && url.IndexOf(mark) is >= 0 and var at && at < url.Length - 1 ? url[(at + 1)..] : null;
}
