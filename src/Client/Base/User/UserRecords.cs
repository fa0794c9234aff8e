namespace Duzu;

/// <summary>The kind of account behind a player.</summary>
public static class SNUID
{
    public const int GUEST = 0;
    public const int FACEBOOK = 1;
}
