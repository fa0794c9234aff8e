/*
 * Draws the signs that BoardIntroItemController keeps, at most one of each kind. The inherited
 * setFinalState copies a template for each new key, puts it on its cell and calls init, which
 * stamps the sign and then makes its tip due. OnFrame holds the tip back until IsPlayerTaught
 * turns false. Once the key is gone, OnRemove shrinks the sign, lets the subclass report to the
 * controller, and destroys the object.
 */
using System.Numerics;

namespace Duzu;

public sealed class BoardIntroItemGameSceneUI : BoardCellItemUIHandler<BoardIntroItemData, BoardIntroItemCell>
{
    [Bound] private BoardIntroItemCell powerupTileItemTemplate = null!, safeTileHighlightItemTemplate = null!;

    protected override BoardIntroItemCell TemplateOf(BoardIntroItemData data) =>
        data.Type == BoardIntroItemType.SafeTileIntro ? safeTileHighlightItemTemplate : powerupTileItemTemplate;
}

/// <summary>A sign that is stamped on its cell, says what it is for, and says so again when it's tapped.</summary>
public abstract class BoardIntroItemCell : Component, IGameBoardCellItemUI<BoardIntroItemData>
{
    private const float IntroOpacity = .2f, IntroDuration = .5f, ButtonIntroScaleMultiplier = 15, RemoveDuration = .4f;
    private const float Edge = 24, TipAppears = .3f, TipStays = 3, TipGoes = .2f;

    [Bound] private CanvasGroup button = null!;
    [Bound] private Frame toolTip = null!, tail = null!;
    private bool isTipDue_;

    protected override void OnCreated() => toolTip.Object.SetActive(false);

    public void init(BoardIntroItemData data)
    {
        // The handler has already placed and scaled the sign, so the bounds measured here are
        // those on the board.
        UpdateToolTipContentPosition();
        GetComponent<Animator>()!.Play("Wait");
        (button.Opacity, button.Frame.Scale) = (IntroOpacity, new(ButtonIntroScaleMultiplier));
        button.Fade(1, IntroDuration).CompleteWhenStopped();
        button.Frame.Scale(1, IntroDuration).Ease(Ease.OutQuad).OnComplete(() => isTipDue_ = true).CompleteWhenStopped();
        PlayIntroSound();
    }

    protected virtual void PlayIntroSound() { }

    protected override void OnFrame()
    {
        if (isTipDue_ && !BoardIntroItemController.Instance.IsPlayerTaught()) PlayToolTipSequence();
    }

    /// <summary>
    /// Pushes the tip sideways until it keeps Edge from the board's sides. If the board starts at 0
    /// and the tip at 10, outside is 14 and the tip moves right; the same overlap on the right
    /// gives -14. The tail moves the other way, so it stays over the cell.
    /// </summary>
    private void UpdateToolTipContentPosition()
    {
        var (board, tip) = (Frame.Parent!.WorldBounds, toolTip.WorldBounds);
        var outside = Math.Max(0, board.X + Edge - tip.X) - Math.Max(0, tip.Right - board.Right + Edge);
        toolTip.Position += new Vector2(outside, 0);
        tail.Position -= new Vector2(outside, 0);
    }

    private void PlayToolTipSequence()
    {
        // A tap while the tip is still due counts as showing it, so OnFrame doesn't play it a
        // second time.
        isTipDue_ = false;
        // A tip that is still playing has to end first, or its last step would hide the new one
        // early.
        Tweens.Kill(toolTip);
        toolTip.Object.SetActive(true);
        toolTip.Scale = Vector2.Zero;
        new Sequence().Append(toolTip.Scale(1, TipAppears).Ease(Ease.OutBack)).Wait(TipStays).Append(toolTip.Scale(0, TipGoes))
            .Append(() => toolTip.Object.SetActive(false)).Target(toolTip).CompleteWhenStopped();
    }

    private void OnTap()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.GAME);
        PlayToolTipSequence();
    }

    public void OnRemove()
    {
        Tweens.Kill(Object);
        Tweens.Kill(toolTip);
        // Cleared after the kills, so that a stamp completed by them can't leave the tip due on a
        // sign that is leaving.
        isTipDue_ = false;
        toolTip.Object.SetActive(false);
        SoundManager.Instance.PlaySound(SOUNDS.COLLECTION_COLLECT, SOUNDPOOL.COMMON);
        button.Fade(0, RemoveDuration);
        button.Frame.Scale(.7f, RemoveDuration).OnComplete(() =>
        {
            // Runs before the object is destroyed, because the subclasses read the sign's position
            // here.
            HandleRemoveComplete();
            Object.Destroy();
        }).CompleteWhenStopped();
    }

    /// <summary>Shows what the sign was for, once it's gone.</summary>
    protected abstract void HandleRemoveComplete();
}

/// <summary>The sign of the first power-ups.</summary>
public sealed class PowerupTileCellItem : BoardIntroItemCell
{
    protected override void PlayIntroSound() => SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.GAME);
    protected override void HandleRemoveComplete() => BoardIntroItemController.Instance.OnGone(BoardIntroItemType.PowerupIntro, Frame.Position);
}

/// <summary>The sign of the day's task.</summary>
public sealed class SafeTileHighlightCellItem : BoardIntroItemCell
{
    protected override void HandleRemoveComplete()
    {
        // Cleared before the news goes out, so that listeners who ask the controller find the
        // entrance no longer pending.
        BoardIntroItemController.Instance.MarkDailyChallengeSafeTileEntranceComplete();
        BoardIntroItemController.Instance.OnGone(BoardIntroItemType.SafeTileIntro, Frame.Position);
    }
}
