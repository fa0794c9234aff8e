namespace Duzu;

/// <summary>What earlier events have left for the player: offered in the lobby, once a visit, until it's collected.</summary>
/// <param name="path">What collects it all.</param>
/// <param name="take">Gets the answer.</param>
/// <param name="collect">Asks for it; <see cref="Claim.Take"/> does without it.</param>
public sealed class LeftRewards<T>(string path, Action<T> take, Func<Button, Task<T?>>? collect = null) where T : class, new()
{
    private LobbyPrize? prize_;
    private List<TokkaraPassReward> left_ = [];
    private string title_ = "";

    /// <param name="left">What there is, if anything.</param>
    /// <param name="title">A text: whose it was.</param>
    public void Offer(IEnumerable<JSONNode> left, string title) => Offer([.. left.SelectMany(TokkaraPassReward.DeserializeBulk)], title);

    public void Offer(List<TokkaraPassReward> left, string title)
    {
        (left_, title_) = (left, title);
        (prize_ ??= new(() => left_.Count > 0, Show)).Offer();
    }

    private ActionShowUncollectedRewardPopup Show() => ActionShowUncollectedRewardPopup.Create(left_, new()
    {
        titleToken = title_, descriptionToken = "UNCLAIMED_COLLECT_TOKEN",
        collectButtonTrackingData = new("button", 1, "uncollected_collect", "", path, "", ""),
    }, async button =>
    {
        if (await (collect?.Invoke(button) ?? Claim.Take<T>(button, path)) is not { } answer) return;
        left_ = [];
        take(answer);
        prize_!.GoOn();
    });
}
