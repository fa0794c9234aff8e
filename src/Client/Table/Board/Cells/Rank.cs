using System.Numerics;

namespace Duzu;

/// <summary>A player's place in a Rush game. The old one rolls out and the new one in, from below when it's a worse one.</summary>
public sealed class Rank : Component
{
    private const float RollTime = .7f;
    private const int LastRank = 4;

    [Bound] private Label UppeText = null!;
    [Bound] private Label MiddleText = null!;
    [Bound] private Label LowerText = null!;

    private Vector2 upPos_, midPos_, lwPos_;
    private int currentRank_;

    /// <summary>Whether a change of rank has been shown, and its sound is still to be played.</summary>
    public bool IsRankChanging { get; set; }

    protected override void OnCreated()
    {
        (upPos_, midPos_, lwPos_) = (UppeText.Frame.AnchoredPosition, MiddleText.Frame.AnchoredPosition, LowerText.Frame.AnchoredPosition);
        ResetText();
    }

    public void ResetText()
    {
        Tweens.Kill(UppeText.Object);
        Tweens.Kill(MiddleText.Object);
        Tweens.Kill(LowerText.Object);
        (UppeText.Frame.AnchoredPosition, MiddleText.Frame.AnchoredPosition, LowerText.Frame.AnchoredPosition) = (upPos_, midPos_, lwPos_);
        Show(MiddleText, currentRank_);
        MiddleText.Color = MiddleText.Color.WithAlpha(255);
        UppeText.Object.SetActive(false);
        LowerText.Object.SetActive(false);
    }

    /// <param name="newRank">1 to 4; 0 is none.</param>
    public void RankAnimation(int newRank)
    {
        if (newRank < 0 || newRank > LastRank || newRank == currentRank_) return;
        ResetText();
        var falls = newRank > currentRank_;
        var comes = falls ? LowerText : UppeText;
        Show(comes, newRank);
        comes.Color = comes.Color.WithAlpha(0);
        comes.Object.SetActive(true);
        comes.Fade(1, RollTime);
        MiddleText.Fade(0, RollTime);
        MiddleText.Frame.MoveAnchoredY((falls ? upPos_ : lwPos_).Y, RollTime);
        currentRank_ = newRank;
        comes.Frame.MoveAnchoredY(midPos_.Y, RollTime).OnComplete(ResetText);
        IsRankChanging = true;
    }

    private static void Show(Label label, int rank)
    {
        if (rank == 0) label.UpdateTextAndRefresh("-");
        else label.UpdateTokenAndRefresh($"RANK_{rank}_TOKEN");
    }

    public void SetRankWithoutAnimation(int newRank)
    {
        if (newRank < 0) return;
        currentRank_ = newRank;
        ResetText();
    }

    public void Reset() => SetRankWithoutAnimation(0);
}
