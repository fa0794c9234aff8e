namespace Duzu;

/// <summary>The parameters of links. Services write them differently, and each has its own reader.</summary>
public static partial class Utils
{
    /// <summary>Decoded, from the query or else from the fragment; the first of a name counts.</summary>
    public static Dictionary<string, string> ParseQueryParamsFromUrl(string? url)
    {
        var found = new Dictionary<string, string>();
        foreach (var piece in (After(url?.Split('#')[0], '?') ?? After(url, '#') ?? "").Split('&'))
            if (piece.IndexOf('=') is > 0 and var cut) found.TryAdd(DecodeURL(piece[..cut]), DecodeURL(piece[(cut + 1)..]));
        return found;
    }

    /// <summary>Decoded, from the query and the fragment of a sign-in's answer; the query wins.</summary>
    public static Dictionary<string, string> ParseParams(string? url)
    {
        var found = ParseQueryParamsFromUrl(url);
        foreach (var piece in (After(url, '#') ?? "").Split('&'))
            if (piece.Split('=', 2) is var parts && parts[0] != "") found.TryAdd(DecodeURL(parts[0]), parts.Length > 1 ? DecodeURL(parts[1]) : "");
        return found;
    }

    /// <summary>Null when nothing follows.</summary>
    private static string? After(string? url, char mark) => url != null && url.IndexOf(mark) is >= 0 and var at && at < url.Length - 1 ? url[(at + 1)..] : null;
}
