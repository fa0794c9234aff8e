namespace Duzu;

/// <summary>A friend's link leads to their private table, whether the game runs already or not.</summary>
public static class InvitationLink
{
    private const string Address = "tokkara://open", CodeKey = "prc";

    /// <summary>The player follows a link and hasn't typed a code since: they want to know what comes of it.</summary>
    internal static bool IsFollowed { get; set; }

    public static string For(string code) => $"{Address}?{CodeKey}={Uri.EscapeDataString(code)}";

    public static void Listen()
    {
        Open(Application.LaunchLink);
        Application.LinkOpened += Open;
    }

    internal static void Open(string link)
    {
        if (Utils.ParseQueryParamsFromUrl(link).GetValueOrDefault(CodeKey) is not { Length: > 0 } code) return;
        IsFollowed = true;
        // Without a player nobody can be asked for the table: the lobby does it.
        if (UserController.GetCurrentUser() == null) DuzuCache.PrivateRoomCode = code;
        else UserController.Instance.OnPrivateInvite(code);
    }
}
