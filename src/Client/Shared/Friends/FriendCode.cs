namespace Duzu;

/// <summary>The player's own code, by which others find them.</summary>
public static class FriendCode
{
    private static string Code => UserController.GetCurrentUser()?.PromoCode ?? "";

    /// <summary>The code as it's easier to read out: "FOX 4827".</summary>
    public static string Shown => Code.Length > 3 ? $"{Code[..3]} {Code[3..]}" : Code;

    public static void Copy()
    {
        Application.Clipboard = Code;
        Toast.Show("CODE_COPIED");
    }
}
