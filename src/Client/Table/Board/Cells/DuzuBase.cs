using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>The yard of one corner: where its pawns wait. It pulses while it's the player's turn, and fades when the player has left.</summary>
public class DuzuBase : Component
{
    private const float PulseTime = .5f, AbovePawn = 150, BoosterOffset = 70;

    protected DuzuCell[] baseCells_ = [];
    private Tween? turnEnabledTint;

    [Bound] protected Picture boxSprite = null!;
    /// <summary>The edge that glows while it's the player's turn.</summary>
    [Bound] protected CanvasGroup TurnGlow = null!;
    /// <summary>The ornament that a board has on its plates, whatever their colour.</summary>
    protected Picture? Ornament;
    /// <summary>Shown when the player has left.</summary>
    protected SceneObject? LeftSprite;
    protected TeamNameBanner? TeamBanner;

    /// <summary>The cells on which the pawns wait, each on that of its own number.</summary>
    public DuzuCell[] BaseCells => baseCells_;
    /// <summary>The colour's name: "red", "green", "yellow" or "blue".</summary>
    protected string ColourName { get; private set; } = "";
    protected virtual string PlateArt => "base";

    protected override void OnEnabled()
    {
        if (baseCells_.Length > 0) return;
        baseCells_ = [.. Object.GetComponentsInChildren<DuzuCell>()];
        for (var i = 0; i < baseCells_.Length; i++) baseCells_[i].GlobalZ = DuzuCell.DepthOfRow(i < baseCells_.Length / 2 ? 1 : 0);
    }

    public virtual void UpdateColor(SKColor colour)
    {
        ColourName = PlayerColours.NameOf(colour);
        if (ColourName.Length > 0) UpdateBaseColor();
        // Partners share the colour of their banner.
        if (ColourName is "red" or "yellow") TeamBanner?.SetBannerColor(new(255, 0, 0));
        else if (ColourName is "green" or "blue") TeamBanner?.SetBannerColor(new(0, 0, 255));
    }

    protected virtual void UpdateBaseColor() => boxSprite.Art = $"Art/{PlateArt}-{ColourName}";

    public void SetOrnament(string? art)
    {
        Ornament?.Object.SetActive(art != null);
        if (art != null && Ornament != null) Ornament.Art = art;
    }

    public void SetTeamName(string teamName) => TeamBanner?.SetTeamName(teamName);

    public void SetBaseCellsVisibility(bool visible)
    {
        foreach (var cell in baseCells_) cell.Object.SetActive(visible);
    }

    public virtual void EnablePlayerBase()
    {
        if (turnEnabledTint != null) return;
        TurnGlow.Object.SetActive(true);
        TurnGlow.Opacity = 1;
        turnEnabledTint = StartEnableTint();
    }

    private Tween StartEnableTint() => TurnGlow.Fade(.25f, PulseTime).Yoyo();

    public virtual void DisablePlayerBase()
    {
        if (turnEnabledTint == null) return;
        turnEnabledTint.Kill();
        turnEnabledTint = null;
        TurnGlow.Object.SetActive(false);
    }

    public virtual void Reset()
    {
        LeftSprite?.SetActive(false);
        SetBaseCellsVisibility(true);
        TeamBanner?.Object.SetActive(false);
    }

    public virtual void ShowPlayerInfo() => TeamBanner?.Object.SetActive(GameController.Instance.IsTeamGame());
    public virtual void HidePlayerInfo() => TeamBanner?.Object.SetActive(false);

    public virtual void OnPlayerLeft()
    {
        LeftSprite?.SetActive(true);
        SetBaseCellsVisibility(false);
    }

    /// <summary>The seconds that experience flies: the larger cells of some boards make longer ways.</summary>
    private static float XpflyAnimationDuration => GameController.Instance.IsRush() || GameController.Instance.IsBolt() ? 1.5f : 1.2f;

    /// <summary>Lets experience fly to the player's own seat; what a booster adds follows above it.</summary>
    public void XpFlyAnim(Vector2 startPos, long xp, long inBoosterXp)
    {
        var controller = GameController.Instance;
        if (ActionController.Instance.componentHolder_?.PlayerController.GetPlayerComponent(controller.MyIndex) is not { } seat
            || GameScenePrefabManager.Instance is not { } effects)
            return;
        // The pawn that has earned it stays to be seen.
        startPos += new Vector2(0, AbovePawn);
        effects.GetFromPool<IXpFlyAnimation>(SpawnablePrefabType.NormalXp, startPos)
            .PlayAnimation(xp, seat.ProfilePicComponent.Frame.Position, null, XpflyAnimationDuration);
        if (inBoosterXp < 1) return;
        TW.StatsController.CountV2("debug", 1, "xp_booster", controller.Game?.RoomId ?? "");
        effects.GetFromPool<IXpFlyAnimation>(SpawnablePrefabType.BoosterXp, startPos + new Vector2(0, BoosterOffset))
            .PlayAnimation(inBoosterXp, seat.ProfilePicComponent.Frame.Position, null, XpflyAnimationDuration);
    }
}
