/*
 * Fills a condition's parameters from text and reads them back without nulls: the Have checks
 * count null, 0 and None as unset, and the getters return 0 or None for null.
 */
namespace Vantry.Config;

public sealed partial class ConditionParam
{
    /// <summary>For conditions that are read from text.</summary>
    public ConditionParam(Condition condition, int a, Categories b, int c)
    {
        Condition = condition;
        A = a;
        B = b;
        C = c;
    }

    public bool HaveConditionParamA => A is not (null or 0);
    public int GetConditionParamA => A ?? 0;
    public bool HaveConditionParamB => B is not (null or Categories.None);
    public Categories GetConditionParamB => B ?? Categories.None;
}
