using System.Numerics;

namespace Duzu;

/// <summary>A menu beside a friend's card, of what can be done with them.</summary>
public sealed class FriendOptionsPopover : Component
{
    [Bound] private Button viewProfileButton = null!, removeFriendButton = null!;
    /// <summary>The id of the friend whose menu it is; empty while it's closed.</summary>
    public string ActivePid { get; private set; } = "";

    public event Action<string>? ViewProfileRequested, RemoveRequested, MenuDismissed;

    protected override void OnCreated()
    {
        viewProfileButton.Clicked += () => Choose(ViewProfileRequested);
        removeFriendButton.Clicked += () => Choose(RemoveRequested);
        // The card that it hangs on stands elsewhere.
        Follow(Stage.Reshaped, Hide);
    }

    private void Choose(Action<string>? requested)
    {
        SoundManager.Instance.PlayClickSound();
        var pid = ActivePid;
        Hide();
        Log.Tell(requested, pid);
    }

    /// <summary>Opens the menu; pressed once more, the same button closes it.</summary>
    /// <param name="anchor">The button at which it hangs.</param>
    /// <param name="isBlockAction">Whether the friend can only be blocked, and not removed, as it is with friends from a linked account.</param>
    public void ToggleFor(string pid, Frame anchor, bool isBlockAction)
    {
        if (ActivePid == pid)
        {
            Hide();
            Log.Tell(MenuDismissed, pid);
            return;
        }
        ActivePid = pid;
        removeFriendButton.Label!.UpdateTokenAndRefresh(isBlockAction ? "BLOCK_TEXT" : "REMOVE_TEXT");
        Object.SetActive(true);
        HangAt(anchor);
    }

    /// <summary>Puts the menu below a button, or above it where the screen ends.</summary>
    public void HangAt(Frame anchor)
    {
        Stage.Layout.Rebuild(Object);
        var isLow = anchor.WorldBounds.Y - Frame.WorldBounds.Height < -Stage.ScreenSize.Y / 2;
        Frame.Pivot = new(Frame.Pivot.X, isLow ? 0 : 1);
        Frame.Position = anchor.Position + new Vector2(anchor.Width, isLow ? anchor.Height : -anchor.Height) / 2;
    }

    public void Hide()
    {
        ActivePid = "";
        Object.SetActive(false);
    }
}
