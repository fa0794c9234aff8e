using System.Text;

namespace Common.Utils;

/// <summary>Reads claims of identity tokens. The server that gets the token checks it; nothing is proved here.</summary>
public static class JwtUtils
{
    public static string ExtractClaimFromIdToken(string? idToken, string? claimName)
    {
        if (string.IsNullOrEmpty(idToken) || string.IsNullOrEmpty(claimName) || idToken.Split('.') is not [_, var payload, ..]) return "";
        try { return JSONNode.ParseOrNone(Encoding.UTF8.GetString(System.Buffers.Text.Base64Url.DecodeFromChars(payload)))[claimName].Text; }
        catch (FormatException) { return ""; }
    }

    public static string ExtractSubjectFromIdToken(string? idToken) => ExtractClaimFromIdToken(idToken, "sub");
    public static string ExtractEmailFromIdToken(string? idToken) => ExtractClaimFromIdToken(idToken, "email");
}
