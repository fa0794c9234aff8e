using Vantor;

namespace Duzu;

/// <summary>What players who are away are told of the pictures, as long as there is one to uncover.</summary>
public sealed class PuzzleLnHelper(PuzzleController puzzle) : LnHelper(puzzle, "puzzle")
{
    private int Pending => puzzle.GetTotalPendingPuzzleCount();

    protected override EventLNPayload? BuildEventUpdateReminderPayload(EventLocalNotificationRule rule) => Pending < 1 ? null : BuildBasePayload(rule);
    protected override EventLNPayload? BuildEndReminderPayload(EventLocalNotificationRule rule, long hoursLeft) => Pending < 1 ? null : BuildBasePayload(rule);
    protected override EventLNPayload? BuildEventOpenPayload(EventLocalNotificationRule rule) =>
        Pending < 1 || puzzle.GetUserToken() < 1 ? null : BuildBasePayload(rule, $"{puzzle.GetUserToken()}");
    protected override EventLNPayload? BuildEventProgressPayload(EventLocalNotificationRule rule) => Pending < 1 ? null : BuildBasePayload(rule, $"{Pending}");
}
