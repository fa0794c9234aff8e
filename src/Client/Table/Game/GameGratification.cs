using System.Collections;
using System.Numerics;
using SkiaSharp;
using Vantor;

namespace Duzu;

public enum GameGratificationType { CO_OP_CURRENCY = 0, PUZZLE_TOKEN = 1 }

/// <summary>A prize of a live event that the table shows.</summary>
internal sealed record GratificationData
{
    /// <summary>The text beside its picture: "+2".</summary>
    public string customValue { get; init; } = "";
    /// <summary>The prize's picture: "Art/puzzle-token".</summary>
    public string icon { get; init; } = "";
    /// <summary>Seconds until it's shown: the last move is seen first.</summary>
    public float animationDelay { get; init; }
    public SKColor glowColor { get; init; }
    public SKColor innerBgColor { get; init; }
    /// <summary>Called when the prize is about to be shown.</summary>
    public Action? onStart { get; init; }
}

/// <summary>Tells at the table what its game has brought the player in live events.</summary>
public static class InGameNotificationHandler
{
    /// <param name="animationDataByFeatureId">What there is to show, by feature.</param>
    public static void HandleVantorActionAnimations(IReadOnlyDictionary<string, ActionResultForUI> animationDataByFeatureId)
    {
        foreach (var won in animationDataByFeatureId.Values)
        {
            GameGratification.Init(GameGratificationType.PUZZLE_TOKEN, won.Art, $"+{won.Currency}",
                () => TW.StatsController.CountV2("events", 1, won.featureName, "ingame_token_indicator", $"{won.Currency}",
                    GameController.Instance.Game?.InstanceId ?? "", $"{won.featureName}_{won.featureEventId}"));
        }
    }
}

/// <summary>Shows over the board what the player has just won for a live event.</summary>
public sealed class GameGratification : Component
{
    private const float AnimationDuration = 1.667f, Fading = .3f;

    [Bound] private Picture m_srGlow = null!, m_srIconWithText = null!;
    [Bound] private Shape m_srInnerBg = null!;
    [Bound] private Label m_txtValue = null!;
    [Bound] private ParticleEmitter m_particles = null!;

    /// <param name="type">The kind of prize.</param>
    /// <param name="icon">The prize's picture: "Art/puzzle-token".</param>
    /// <param name="customValue">The text beside the picture: "+2".</param>
    /// <param name="onStart">Called when the prize is about to be shown.</param>
    public static void Init(GameGratificationType type, string icon, string customValue, Action? onStart = null)
    {
        var isPuzzle = type == GameGratificationType.PUZZLE_TOKEN;
        var colour = isPuzzle ? new SKColor(173, 105, 250) : new(0, 230, 255);
        var data = new GratificationData
        {
            customValue = customValue, icon = icon, onStart = onStart, animationDelay = isPuzzle ? 1.3f : .5f,
            glowColor = colour.WithAlpha(102), innerBgColor = colour,
        };
        GameToasterQueueManager.Instance.Enqueue(isPuzzle ? ToasterPriority.PUZZLE_TOKEN : ToasterPriority.CO_OP_CURRENCY, () => Play(data));
    }

    private static IEnumerator Play(GratificationData data)
    {
        if (ActionController.Instance.componentHolder_?.WorldCanvas is not { IsDestroyed: false } table) yield break;
        var toast = Views.Create("Board/GameGratification", table).GetComponent<GameGratification>()!;
        (toast.m_srGlow.Color, toast.m_srInnerBg.Color) = (data.glowColor, data.innerBgColor);
        (toast.m_srIconWithText.Art, toast.m_txtValue.Text) = (data.icon, data.customValue);
        SoundManager.Instance.PlaySound(SOUNDS.ACHIEVEMENT_BADGE_1, SOUNDPOOL.COMMON);
        data.onStart?.Invoke();
        toast.Frame.Scale = Vector2.Zero;
        yield return Wait.Seconds(data.animationDelay);
        if (!toast.Exists()) yield break;
        toast.m_particles.Burst();
        toast.Frame.Scale(1, Fading).Ease(Ease.OutBack);
        yield return Wait.Seconds(AnimationDuration - Fading);
        if (!toast.Exists()) yield break;
        yield return toast.Frame.Scale(0, Fading).Ease(Ease.InBack);
        if (toast.Exists()) toast.Object.Destroy();
    }
}

public sealed class VantorAtTableFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new AtTable<VantorActionResultPacket>(packet => ProcessVantorActionResult(packet.actionResult, isOver: false)),
        new AtTable<GameEndPacket>(end => ProcessVantorActionResult(end.VantorActionResult, isOver: true)),
        new AtTable<WinMetaExtraDataPacket>(finish => ProcessVantorActionResult(finish.VantorActionResult, isOver: false)),
        new AtTable<CloseConnectionAckPacket>(left => ProcessVantorActionResult(left.gameExitData?.vantorActionResult, isOver: false)),
    ];

    private static void ProcessVantorActionResult(JSONNode? result, bool isOver)
    {
        if (result != null) InGameNotificationHandler.HandleVantorActionAnimations(VantorController.Instance.OnActionResultV2(result, isOver));
    }
}
