namespace Duzu;

/// <summary>What players can pay for to change their next roll. The two dice to choose from have a number each.</summary>
public enum Powers
{
    NONE = 0,
    EVEN = 1,
    ODD = 2,
    Low = 3,
    HIGH = 4,
    MULTIROLL1 = 6,
    MULTIROLL2 = 7,
}

public static class PowersExtensions
{
    /// <summary>The id of the power-up in messages.</summary>
    public static string Id(this Powers power) => $"{(int)power}";
    public static Powers ToPower(this string id) => int.TryParse(id, out var number) && Enum.IsDefined((Powers)number) ? (Powers)number : Powers.NONE;

    /// <summary>The values that the die can show with the power-up.</summary>
    public static int[] Faces(this Powers power) => power switch
    {
        Powers.EVEN => [2, 4, 6],
        Powers.ODD => [1, 3, 5],
        Powers.Low => [1, 2, 3],
        Powers.HIGH => [4, 5, 6],
        _ => [1, 2, 3, 4, 5, 6],
    };
}
