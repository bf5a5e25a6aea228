namespace Vantry.Config;

/// <summary>How things merge: the client plans by these rules, and the server checks by them.</summary>
public static class MergeRules
{
    /// <summary>How many groups of five and of three so many things make. A five gives two products, a three one; the rest is kept.</summary>
    public static (int Fives, int Threes) TallyMergeOutputs(int totalMergeInputs, bool isMerge5)
    {
        int n = totalMergeInputs;
        return n % 5 == 0 ? (n / 5, 0)
            : isMerge5 ? (n / 5, 0)
            : n % 3 == 0 ? (0, n / 3)
            : n % 5 == 3 ? (n / 5, 1)
            : (0, n / 3);
    }
}
