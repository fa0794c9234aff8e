namespace Duzu;

/// <summary>What the player tells others to be found.</summary>
public static class FriendCode
{
    private static string Code => UserController.GetCurrentUser()?.PromoCode ?? "";

    /// <summary>As it's easier to read out: "FOX 4827".</summary>
    public static string Shown => Code.Length > 3 ? $"{Code[..3]} {Code[3..]}" : Code;

    public static void Copy()
    {
        Application.Clipboard = Code;
        Toast.Show("CODE_COPIED");
    }

    /// <summary>There is no share sheet on a desktop: the words wait in the clipboard.</summary>
    public static void Share()
    {
        TW.StatsController.CountV2("button", 1, "refer_n_invite", "friends_tab", "native");
        Application.Clipboard = LanguageManager.Instance.GetText("FRIEND_SHARE_MESSAGE", new Dictionary<string, string> { ["CODE"] = Code });
        Toast.Show("INVITATION_COPIED");
    }
}
