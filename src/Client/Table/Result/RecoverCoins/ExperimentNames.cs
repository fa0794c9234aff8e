namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>The experiment with buying back lost coins: 2 and 3 offer it below the result, 4 and 5 within it.</summary>
    public const string DUZU_CASH_TO_COIN_RECOVERY = "duzu_cash_to_coin_recovery";
    public const string DUZU_USER_LEAVE_RESULTS = "duzu_user_leave_results";
}
