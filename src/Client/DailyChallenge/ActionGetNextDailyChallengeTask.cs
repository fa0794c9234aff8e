/*
 * Checks the player's funds, asks for confirmation and requests a new daily challenge task. Start
 * sends a player who can't pay to the insufficient funds popup; otherwise confirming runs Ask.
 * That hands the new data to DailyChallengeController, or explains the error and refreshes the
 * controller.
 */
namespace Duzu;

/// <summary>Asks whether the player wants another task: in place of one that is open, once a day for nothing, or after one that is done.</summary>
public sealed class ActionGetNextDailyChallengeTask : PopupAction
{
    private int bucket_;
    private bool isReplace_;

    private static DailyChallengeController Challenge => DailyChallengeController.Instance;

    public static ActionGetNextDailyChallengeTask Create(int bucket, bool isReplace) => new() { bucket_ = bucket, isReplace_ = isReplace };

    public override void Start()
    {
        var data = Challenge.Data;
        // The free swap covers replacing only: a new task after a finished one costs newCost even
        // while freeReplace is true.
        var isFree = isReplace_ && data.freeReplace;
        if (!isFree && UserController.Instance.IsInsufficientCurrency(data.newType, data.newCost))
        {
            ActionShowInsufficientFundsPopup.Create(data.newType, data.newCost, true, "Daily_Challenge_New_Task").RunAction();
            return;
        }
        TW.StatsController.CountV2("popup", 1, isReplace_ ? "replace_task" : "buy_challenge", isFree ? "free" : isReplace_ ? "paid" : "");
        // Built before the question is shown, so confirming sends the task and cost of that
        // moment, even if the data changes meanwhile.
        var request = new NewChallenge { bucket_id = bucket_, task_id = data.tasks[bucket_].taskID, cost = data.newCost };
        ActionShowGenericPopup.Create(isReplace_ ? "SKIP_CHALLENGE_TOKEN" : "NEW_CHALLENGE_TOKEN", isFree ? "DAILY_SWAP_FREE" : isReplace_ ? "REPLACE_CHALLENGE_TOKEN" : "START_NEW_CHALLENGE_TOKEN",
            () => Log.Watch(Ask("/user/assignNewDailyChallengeTask", request)), primaryButtonText: isFree ? "DAILY_SWAP" : "QUEST_PAY", secondaryButtonText: "PASS_NOT_NOW", twoButtons: true,
            bodyArgs: new() { ["NUM"] = $"<sprite name=\"{data.newType}\"> {data.newCost}" }).RunAction();
    }

    internal static async Task Ask(string path, NewChallenge request)
    {
        var answer = await Server.Call<DailyChallengeAnswer>(path, request);
        if (answer.Success)
        {
            Challenge.Take(answer.Payload!.dailyChallengeData);
            return;
        }
        Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        // A failure returns no challenge data to take, so the controller has to refresh itself.
        await Challenge.Refresh();
    }
}
