namespace Duzu;

/// <summary>Leads from a friend's link to their private table, whether the game runs already or not.</summary>
public static class InvitationLink
{
    internal const string CodeKey = "prc";
    internal const int OldCodeLength = 7;

    /// <summary>Whether the player has followed a link, and hasn't typed a code since. If the table can't be joined, they are told why.</summary>
    internal static bool IsFollowed { get; set; }

    internal static void Follow(string code, IReadOnlyDictionary<string, string> link)
    {
        var sender = link.GetValueOrDefault("r", "");
        PromoController.ClaimLater(sender);
        Open(code);
        if (sender.Length > 0) TW.StatsController.CountV2("invite", 1, "whatsapp");
    }

    internal static void Open(string code)
    {
        IsFollowed = true;
        // Without a player nobody can be asked for the table: the lobby does it.
        if (UserController.GetCurrentUser() == null) DuzuCache.PrivateRoomCode = code;
        else UserController.Instance.OnPrivateInvite(code);
    }
}

public sealed class InvitationLinkFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new LinkRoute(InvitationLink.CodeKey, InvitationLink.Follow) { Order = 2 },
        // As links were once written.
        new LinkRoute("p", (code, link) => { if (code.Length == InvitationLink.OldCodeLength) InvitationLink.Follow(code, link); }) { Order = 2 },
    ];
}
