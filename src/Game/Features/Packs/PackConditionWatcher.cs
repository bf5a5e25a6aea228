namespace Vantry.Game;

/// <summary>Watches packs that aren't offered yet, and asks the server for one as soon as one of its conditions is met.</summary>
internal sealed class PackConditionWatcher(GameFunctionType function, Action<int> ask)
{
    private readonly Dictionary<int, List<ConditionParam>> m_NeedCheck = [];

    // Packs that were asked for and not answered yet.
    private readonly HashSet<int> m_WaitCheck = [];

    // Packs that the server has refused. They are asked for again after the next login.
    private readonly HashSet<int> m_Declined = [];

    /// <summary>Sets the packs that are still to be watched, after an answer.</summary>
    /// <param name="requestedPack">The pack that was asked for; 0 for none.</param>
    public void SetPacks(IEnumerable<(int Id, List<ConditionParam> Script)> packs, int requestedPack)
    {
        m_WaitCheck.Clear();
        m_NeedCheck.Clear();
        foreach (var (id, script) in packs)
        {
            m_NeedCheck.Add(id, script);
        }

        if (m_NeedCheck.ContainsKey(requestedPack))
        {
            m_Declined.Add(requestedPack);
        }
    }

    /// <summary>Allows another request for a pack, because no answer came.</summary>
    public void AllowRetry(int pack) => m_WaitCheck.Remove(pack);

    /// <summary>Checks the packs that wait for this kind of condition.</summary>
    public void Verify(Condition kind) => Verify(condition => condition.Condition == kind);

    /// <summary>Also checks conditions that were met before the packs were watched.</summary>
    public void VerifyAll() => Verify(static condition => TaskRules.IsState(condition.Condition));

    public void AskForPack(int pack)
    {
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(function) && m_WaitCheck.Add(pack))
        {
            ask(pack);
        }
    }

    private void Verify(Predicate<ConditionParam> concerns)
    {
        var met = m_NeedCheck
            .Where(each => !m_Declined.Contains(each.Key) && each.Value.Exists(condition => concerns(condition) && IsMet(condition)))
            .Select(static each => each.Key)
            .ToArray();
        Array.ForEach(met, AskForPack);
    }

    private static bool IsMet(ConditionParam condition)
    {
        bool isMet = false;
        GameTaskMgr.Instance.VerifyTask(condition, (isComplete, _) => isMet = isComplete);
        return isMet;
    }
}
