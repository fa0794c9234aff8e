using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>One playing piece. Steps move and scale the pawn itself; its figure hops, squashes and breathes on its own.</summary>
public sealed class Pawn : Component
{
    private const string IdleState = "Idle", HighlightState = "circle_highlight", LandState = "Land", JoltState = "Jolt";
    private const float LongestLeg = 1.149f, InBaseScale = 1.24f;
    private const float SkullHeight = .6f * Board.Unit;

    /// <summary>The whole figure, with its ring and shadow.</summary>
    [Bound] private Animator anim = null!;
    [Bound] private Frame Size = null!;
    [Bound] private Picture Skin = null!;
    [Bound] private Picture SkullTemplate = null!;

    private readonly List<Tween> moveSeqs_ = [];
    private GameInputDispatcher inputDispatcher = new();
    private Routine? eventHandleCallback;
    private SKColor color;

    public int userIdx_ { get; private set; } = -1;
    public int pawnId_ { get; private set; } = -1;
    public int cellIndex_ { get; private set; } = -1;
    public DuzuCell? cell_ { get; private set; }
    public string themeId { get; private set; } = "";
    /// <summary>The move ends on a safe cell, which is still to be heard.</summary>
    public bool isSafe { get; set; }
    /// <summary>May be chosen now.</summary>
    public bool isActive { get; private set; }
    public event Action? ClickedCallback;

    public void Initialize(int userIdx, int pawnId, SKColor colour, int cellIndex, DuzuCell? cell, GameInputDispatcher dispatcher)
    {
        (userIdx_, pawnId_, color, inputDispatcher) = (userIdx, pawnId, colour, dispatcher);
        isSafe = false;
        ClickedCallback = null;
        UpdateCellIndex(cellIndex, cell, false);
        SetTheme("default");
        Deactivate();
    }

    /// <summary>Puts on a look that players collect. One that isn't there changes nothing.</summary>
    public void SetTheme(string pawnThemeId)
    {
        if (Art.Pictures.Find("pawn", pawnThemeId == "default" ? "classic" : pawnThemeId, PlayerColours.NameOf(color)) is not { } picture)
        {
            TWLogger.Log($"pawn theme asset bundle info null {pawnThemeId}");
            TW.StatsController.CountV2("debug", 1, "pawntheme", pawnThemeId);
            return;
        }
        themeId = pawnThemeId;
        Skin.Art = picture;
    }

    /// <summary>The drawn height, in the world.</summary>
    public float GetHeight() => Skin.Frame.Height * Frame.World.M22;

    public int GetCellIndex() => cellIndex_;
    public DuzuCell? CurrentCell() => cell_;

    public void UpdateCellIndex(int cellIndex, DuzuCell? cell) => UpdateCellIndex(cellIndex, cell, true);

    /// <summary>Pawns are larger where they have room: in their base.</summary>
    private void UpdateCellIndex(int cellIndex, DuzuCell? cell, bool grows)
    {
        (cellIndex_, cell_) = (cellIndex, cell);
        var scale = new Vector2(cellIndex == -1 ? InBaseScale : 1);
        Tweens.Kill(Size);
        if (grows && Size.Scale != scale) Size.Scale(scale, .18f);
        else Size.Scale = scale;
    }

    public void Cleanup()
    {
        StopMovement();
        Tweens.Kill(Object);
        ResetEventState();
        cell_?.RemovePawn(this);
        cell_ = null;
    }

    public void Activate()
    {
        isActive = true;
        anim.Play(HighlightState);
    }

    public bool IsHighlighting() => isActive;

    public void Deactivate()
    {
        isActive = false;
        Idle();
    }

    public void Idle()
    {
        anim.Rebind();
        anim.Play(IdleState);
    }

    /// <summary>Gives in a little as it comes down.</summary>
    public void Land() => anim.Play(LandState);

    /// <summary>Hops where it stands, as if the table had been hit.</summary>
    public void Jolt()
    {
        if (!isActive) anim.Play(JoltState);
    }

    public void OnPawnClicked()
    {
        inputDispatcher.OnPawnClick(userIdx_, pawnId_);
        ClickedCallback?.Invoke();
    }

    /// <summary>One leg of the way back after a capture.</summary>
    public void goBackToBase(Vector2 finalPos, float duration, Action<PawnMoveInfo> action, PawnMoveInfo info, bool setObjToZero = false)
    {
        Frame.Scale = setObjToZero ? Vector2.Zero : Vector2.One;
        Tween? leg = null;
        leg = Frame.Move(finalPos, Math.Min(duration, LongestLeg)).Ease(Ease.Linear).OnComplete(() =>
        {
            moveSeqs_.Remove(leg!);
            action(info);
        });
        moveSeqs_.Add(leg);
    }

    /// <summary>Drops the way back.</summary>
    public void StopAllActions()
    {
        var legs = moveSeqs_.ToArray();
        moveSeqs_.Clear();
        foreach (var leg in legs) leg.Kill();
    }

    /// <summary>Puts an end to the way back, as if it had been walked.</summary>
    public void StopMovement()
    {
        var legs = moveSeqs_.ToArray();
        moveSeqs_.Clear();
        foreach (var leg in legs) leg.Kill(complete: true);
    }

    protected override void OnDestroyed() => StopAllActions();

    /// <summary>The skull of a capture, placed above the pawn.</summary>
    public Picture RecleanKillSkullObject(Picture? oldSkull, SceneObject skullLayer)
    {
        var skull = oldSkull.Exists() ? oldSkull : Views.Copy(SkullTemplate, skullLayer);
        skull.Frame.Position = Frame.Parent!.ToWorld(Frame.LocalPosition + new Vector2(0, SkullHeight));
        skull.Frame.Scale = new(.4f);
        skull.Color = skull.Color.WithAlpha(255);
        return skull;
    }

    /// <summary>Plays what the look has for the event; without anything it's over at once.</summary>
    public void HandleEvent(PawnEventType type, PawnEventContext eventContext, Action? onComplete)
    {
        ResetEventState();
        if (!anim.Has($"{type}"))
        {
            onComplete?.Invoke();
            return;
        }
        eventHandleCallback = StartRoutine(PlayEvent($"{type}", onComplete));
    }

    private IEnumerator PlayEvent(string state, Action? onComplete)
    {
        anim.Play(state);
        yield return Wait.Until(() => anim.State != state || anim.Time >= 1);
        eventHandleCallback = null;
        onComplete?.Invoke();
    }

    public void ResetEventState()
    {
        if (eventHandleCallback == null) return;
        eventHandleCallback.Stop();
        eventHandleCallback = null;
        Idle();
    }

    /// <summary>Lifts the pawn above an overlay, and puts it back.</summary>
    public void OverrideSortingLayer(bool isOverridden, CanvasLayer layer, int order)
    {
        var canvas = GetComponent<Canvas>();
        if (!isOverridden && canvas == null) return;
        canvas ??= AddComponent<Canvas>();
        (canvas.OverridesOrder, canvas.Layer, canvas.Order) = (isOverridden, layer, order);
    }
}
