namespace Duzu;

/// <summary>The code that the player tells others to be found.</summary>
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
