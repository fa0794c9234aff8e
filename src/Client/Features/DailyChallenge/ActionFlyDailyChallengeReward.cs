namespace Duzu;

/// <summary>Lets the stars of a task fly to the progress towards the next chest.</summary>
public sealed class ActionFlyDailyChallengeReward : AbstractAction
{
    private const int Stars = 5;

    private Frame from_ = null!;
    private Frame? to_;
    private Action onFinishedFlying_ = null!;

    /// <param name="from">The star on the task's card.</param>
    /// <param name="to">The star beside the progress towards the chest; while it isn't shown, nothing flies.</param>
    /// <param name="onFinishedFlying">Called once, also when there is nothing to see any more.</param>
    public static ActionFlyDailyChallengeReward Create(Frame from, Frame? to, Action onFinishedFlying) => new()
    {
        from_ = from, to_ = to, onFinishedFlying_ = onFinishedFlying,
    };

    public override bool IsQueueable() => false;
    public override void Start() => Log.Watch(Fly());
    public override void ForceStop() { }

    private async Task Fly()
    {
        if (to_?.Object is { IsDestroyed: false, IsActive: true } && PopupPool.instance?.HUDLayer is { } layer)
        {
            SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
            await CoinFlight.Start(layer, "Art/star", from_.ToWorld(from_.Box.Center), to_, Stars, 64);
        }
        onFinishedFlying_();
    }
}
