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
    /// <param name="asked">The pack that was asked for; 0 for none.</param>
    public void SetPacks(IEnumerable<(int Id, List<ConditionParam> Script)> packs, int asked)
    {
        m_WaitCheck.Clear();
        m_NeedCheck.Clear();
        foreach (var (id, script) in packs)
        {
            m_NeedCheck.Add(id, script);
        }

        if (m_NeedCheck.ContainsKey(asked))
        {
            m_Declined.Add(asked);
        }
    }

    /// <summary>Allows to ask for a pack again, because no answer came.</summary>
    public void AllowRetry(int pack) => m_WaitCheck.Remove(pack);

    /// <summary>Checks the packs that wait for this kind of condition.</summary>
    public void Verify(Condition kind) => Verify(asked => asked.Condition == kind);

    /// <summary>Also checks conditions that were met before the packs were watched.</summary>
    public void VerifyAll() => Verify(static asked => TaskRules.IsState(asked.Condition));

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
            .Where(each => !m_Declined.Contains(each.Key) && each.Value.Exists(asked => concerns(asked) && IsMet(asked)))
            .Select(static each => each.Key)
            .ToArray();
        Array.ForEach(met, AskForPack);
    }

    private static bool IsMet(ConditionParam asked)
    {
        bool isMet = false;
        GameTaskMgr.Instance.VerifyTask(asked, (isComplete, _) => isMet = isComplete);
        return isMet;
    }
}
