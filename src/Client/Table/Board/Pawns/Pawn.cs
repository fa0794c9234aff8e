using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>One playing piece. Steps move and scale the pawn itself; its figure hops, squashes and breathes on its own.</summary>
public sealed class Pawn : Component
{
    private const string IdleState = "Idle", HighlightState = "circle_highlight", LeaveState = "Leave", HopState = "Hop", LandState = "Land",
        JoltState = "Jolt", HurtState = "Hurt", RejoiceState = "Rejoice";
    private const float LongestLeg = 1.149f, InBaseScale = 1.24f;
    /// <summary>How a captured pawn is pushed: the blow falls as the clip of the capturing pawn ends.</summary>
    private const float BlowAt = .24f, PushedBy = 46, PushTime = .14f;
    private const float MakeWayTime = .12f, LongestWay = 100;
    private const float HopTime = .18f, TopScale = 1.2f, ArcHeight = 7 / 30f;
    private const float SkullHeight = .6f * Board.Unit, SkullRises = .24f, SkullStares = .22f, SkullFades = .45f, SkullDrift = 60;

    /// <summary>The whole figure, with its ring and shadow.</summary>
    [Bound] private Animator anim = null!;
    /// <summary>The figure's place: it follows the pawn when others make it move over.</summary>
    [Bound] private Frame Stance = null!;
    [Bound] private Frame Size = null!;
    [Bound] private Picture Skin = null!;
    [Bound] private Picture SkullTemplate = null!;

    private readonly List<Tween> moveSeqs_ = [];
    private GameInputDispatcher inputDispatcher = new();
    private Routine? eventHandleCallback;
    private Action? eventEnded_;
    private SKColor color;
    private string themeAssetBundle = "", feeling_ = "";
    private bool suppressThemeEventSfx;

    public int userIdx_ { get; private set; } = -1;
    public int pawnId_ { get; private set; } = -1;
    public int cellIndex_ { get; private set; } = -1;
    public DuzuCell? cell_ { get; private set; }
    public string themeId { get; private set; } = "";
    /// <summary>Whether the move ends on a safe cell, which is still to be heard.</summary>
    public bool isSafe { get; set; }
    /// <summary>Whether the pawn may be chosen now.</summary>
    public bool isActive { get; private set; }
    public event Action? ClickedCallback;

    public void Initialize(int userIdx, int pawnId, SKColor colour, int cellIndex, DuzuCell? cell, GameInputDispatcher dispatcher)
    {
        (userIdx_, pawnId_, color, inputDispatcher) = (userIdx, pawnId, colour, dispatcher);
        isSafe = false;
        ClickedCallback = null;
        StandFirm();
        UpdateCellIndex(cellIndex, cell, false);
        SetTheme("default");
        Deactivate();
    }

    /// <summary>Puts on a look that players collect. One that isn't there changes nothing.</summary>
    public void SetTheme(string pawnThemeId)
    {
        var info = ConfigurationController.Pawn.Config?.AssetInfo.GetValueOrDefault(pawnThemeId);
        if (Art.Pictures.Find("pawn", pawnThemeId == "default" ? "classic" : info?.invImgDlc.bundleName ?? pawnThemeId,
            PlayerColours.NameOf(color)) is not { } picture)
        {
            TWLogger.Log($"pawn theme asset bundle info null {pawnThemeId}");
            TW.StatsController.CountV2("debug", 1, "pawntheme", pawnThemeId);
            return;
        }
        themeId = pawnThemeId;
        themeAssetBundle = info?.assetDlc.bundleName ?? "";
        Skin.Art = picture;
        ItemArt.Await("pawn", pawnThemeId, 1, this, () => SetTheme(themeId));
    }

    /// <summary>Silences the look's events, for previews that repeat themselves.</summary>
    public void SetSuppressThemeEventSfx(bool suppress) => suppressThemeEventSfx = suppress;

    /// <summary>The height of what is drawn, in the world.</summary>
    public float GetHeight() => Skin.Frame.Height * Frame.World.M22;
    /// <summary>The bounds of what is drawn, in the world.</summary>
    public Box Bounds => Figure.WorldBounds;
    public Frame Figure => Skin.Frame;

    public void UpdateCellIndex(int cellIndex, DuzuCell? cell) => UpdateCellIndex(cellIndex, cell, true);

    /// <summary>Notes the pawn's cell, and makes it larger where it has room: in its base.</summary>
    private void UpdateCellIndex(int cellIndex, DuzuCell? cell, bool grows)
    {
        (cellIndex_, cell_) = (cellIndex, cell);
        var scale = new Vector2(cellIndex == -1 ? InBaseScale : 1);
        Tweens.Kill(Size);
        if (grows && Size.Scale != scale) Size.Scale(scale, .18f);
        else Size.Scale = scale;
    }

    /// <summary>Puts the pawn somewhere at once; its figure follows in a short motion.</summary>
    public void Place(Vector2 position, float scale)
    {
        var (seen, size) = (Stance.Position, Stance.World.M11);
        Frame.Scale = new(scale);
        Frame.Position = position;
        StandFirm();
        var way = Frame.ToLocal(seen);
        var growth = size / Stance.World.M11;
        if (way.Length() > LongestWay || way.Length() < 1 && Math.Abs(growth - 1) < .01f) return;
        (Stance.AnchoredPosition, Stance.Scale) = (way, new(growth));
        Stance.MoveAnchored(default, MakeWayTime).Ease(Ease.OutQuad);
        Stance.Scale(1, MakeWayTime).Ease(Ease.OutQuad);
    }

    private void StandFirm()
    {
        Tweens.Kill(Stance);
        (Stance.AnchoredPosition, Stance.Scale) = (default, Vector2.One);
    }

    public void Cleanup()
    {
        StopMovement();
        Tweens.Kill(Object);
        cell_?.RemovePawn(this);
        cell_ = null;
        // Whoever waits for the event goes on without the pawn.
        var ended = eventEnded_;
        ResetEventState();
        ended?.Invoke();
    }

    public void Activate()
    {
        isActive = true;
        Highliting();
    }

    private void Highliting() => anim.Play(HighlightState);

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

    /// <summary>Shows the pawn on its way through the air; a step moves it.</summary>
    public void TakeOff(bool fromBase) => anim.Play(fromBase ? LeaveState : HopState);

    /// <summary>Moves the pawn to the next cell; the tween ends when it has landed.</summary>
    public Tween Hop(Vector2 from, Vector2 to, float scale, Action? atTop = null, float time = HopTime)
    {
        var half = time / 2;
        anim.Speed = HopTime / time;
        var top = (from + to) / 2 + new Vector2(0, GetHeight() * ArcHeight);
        Frame.Scale(TopScale * scale, half);
        Frame.Move(top, half).Ease(Ease.OutQuad).OnComplete(() => atTop?.Invoke());
        Frame.Scale(scale, half).Delay(half);
        return Frame.Move(to, half).Delay(half).Ease(Ease.InQuad);
    }

    /// <summary>Lets the pawn give in a little as it comes down.</summary>
    public void Land()
    {
        anim.Speed = 1;
        anim.Play(LandState);
    }

    /// <summary>Shows how glad the pawn is to be home.</summary>
    public void Rejoice() => anim.Play(RejoiceState);

    /// <summary>Hops where it stands, as if the table had been hit.</summary>
    public void Jolt()
    {
        if (!isActive) anim.Play(JoltState);
    }

    /// <summary>Shows a feeling: the pawn can't stand still until it calms down, or has something else to do.</summary>
    public void Feel(string emotion)
    {
        feeling_ = emotion;
        if (!isActive) anim.Play(emotion);
    }

    public void CalmDown()
    {
        if (anim.State == feeling_) Idle();
        feeling_ = "";
    }

    /// <summary>Shows how the pawn is hit by the one that captures it.</summary>
    /// <param name="way">The direction in which it's pushed.</param>
    public void Hurt(Vector2 way)
    {
        anim.Play(HurtState);
        Stance.MoveAnchored(way * PushedBy, PushTime).Delay(BlowAt).Ease(Ease.OutQuad);
    }

    public void OnPawnClicked()
    {
        inputDispatcher.OnPawnClick(userIdx_, pawnId_);
        ClickedCallback?.Invoke();
    }

    /// <summary>Moves the pawn along one leg of its way back after a capture.</summary>
    public void goBackToBase(Vector2 finalPos, float duration, Action<PawnMoveInfo> action, PawnMoveInfo info, bool setObjToZero = false)
    {
        if (setObjToZero) Frame.Scale = Vector2.Zero;
        else Place(Frame.Position, 1);
        Tween? leg = null;
        leg = Frame.Move(finalPos, Math.Min(duration, LongestLeg)).Ease(Ease.Linear).OnComplete(() =>
        {
            moveSeqs_.Remove(leg!);
            action(info);
        });
        moveSeqs_.Add(leg);
    }

    /// <summary>Stops a captured pawn where it is on its way back to the base.</summary>
    public void StopAllActions()
    {
        var legs = moveSeqs_.ToArray();
        moveSeqs_.Clear();
        foreach (var leg in legs) leg.Kill();
    }

    /// <summary>Ends the present leg of a captured pawn's way back at once, as if the pawn had arrived.</summary>
    public void StopMovement()
    {
        var legs = moveSeqs_.ToArray();
        moveSeqs_.Clear();
        foreach (var leg in legs) leg.Kill(complete: true);
        // A blow may have pushed it aside.
        StandFirm();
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

    /// <summary>A ghost bursts out of the captured pawn, stares, and drifts away.</summary>
    /// <param name="hasStared">Called when the pawn may go.</param>
    public static Sequence RaiseSkull(Picture skull, Action? hasStared = null) =>
        new Sequence().Append(skull.Frame.Scale(.7f, SkullRises).Ease(Ease.OutBack)).Wait(SkullStares).Append(() => hasStared?.Invoke())
            .Append(skull.Fade(0, SkullFades).Ease(Ease.InQuad)).Join(skull.Frame.MoveBy(new(0, SkullDrift), SkullFades).Ease(Ease.InQuad));

    /// <summary>Plays what the look has for the event; without anything it's over at once.</summary>
    public void HandleEvent(PawnEventType type, PawnEventContext eventContext, Action? onComplete)
    {
        ResetEventState();
        if (!anim.Has($"{type}"))
        {
            onComplete?.Invoke();
            return;
        }
        if (type == PawnEventType.KILL) SkinEffect.Play(themeAssetBundle, Stance.Object, !suppressThemeEventSfx);
        eventEnded_ = onComplete;
        eventHandleCallback = StartRoutine(PlayEvent($"{type}"));
    }

    private IEnumerator PlayEvent(string state)
    {
        anim.Play(state);
        yield return Wait.Until(() => anim.State != state || anim.Time >= 1);
        var ended = eventEnded_;
        (eventHandleCallback, eventEnded_) = (null, null);
        if (anim.State == state) Land();
        ended?.Invoke();
    }

    public void ResetEventState()
    {
        if (eventHandleCallback == null) return;
        eventHandleCallback.Stop();
        (eventHandleCallback, eventEnded_) = (null, null);
        Idle();
    }
}
