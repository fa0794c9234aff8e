namespace Duzu;

/// <summary>Offers in the lobby what earlier events have left for the player, until it's collected.</summary>
/// <param name="path">The back end's route that collects all of it.</param>
/// <param name="take">Gets the answer.</param>
/// <param name="collect">Collects the rewards in place of <see cref="Claim.Take"/>, and calls the action if they are gone already.</param>
public sealed class LeftRewards<T>(string path, Action<T> take, Func<Button, Action, Task<T?>>? collect = null) where T : class, new()
{
    private LobbyTurn? prize_;
    private List<TokkaraPassReward> left_ = [];
    private string title_ = "";

    /// <param name="left">What there is, if anything.</param>
    /// <param name="title">The token of the title, which names the event.</param>
    public void Offer(IEnumerable<JSONNode> left, string title) => Offer([.. left.SelectMany(TokkaraPassReward.DeserializeBulk)], title);

    public void Offer(List<TokkaraPassReward> left, string title)
    {
        (left_, title_) = (left, title);
        (prize_ ??= new(() => left_.Count > 0, Show)).Offer();
    }

    private void Forget() => left_ = [];

    private void Show() => ActionShowUncollectedRewardPopup.Create(left_, new()
    {
        titleToken = title_, descriptionToken = "UNCLAIMED_COLLECT_TOKEN",
        collectButtonTrackingData = new("button", 1, "uncollected_collect", "", path, "", ""),
    }, async button =>
    {
        if (await (collect?.Invoke(button, Forget) ?? Claim.Take<T>(button, path, more: new() { IsLeft = true, Gone = Forget })) is not { } answer) return;
        Forget();
        take(answer);
        prize_!.GoOn();
    }).RunAction();
}
