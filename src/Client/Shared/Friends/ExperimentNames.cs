namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>Above 1, friends from a linked account stand among the others; otherwise they have a page of their own.</summary>
    public const string TK_FB_FRIENDS_PORT = "tk_fb_friends_port";
}
