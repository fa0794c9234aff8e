namespace Common.Utils;

public static class EnumUtils
{
    /// <summary>The values of an enumeration that the predicate holds for, with their numbers.</summary>
    public static Dictionary<T, int> GetEnumIntMap<T>(Func<T, bool>? predicate = null) where T : struct, Enum =>
        Enum.GetValues<T>().Where(v => predicate == null || predicate(v)).Distinct().OrderBy(v => Convert.ToInt32(v)).ToDictionary(v => v, v => Convert.ToInt32(v));
}
