using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.UserAgreementAndPrivacyPolicyForm)]
    private static object Papers() => new UserAgreementAndPrivacyPolicyFormParam { Mode = UserAgreementAndPrivacyPolicyFormParam.PrivacyPolicy };

    [Sample(UIFormId.ElfDisplaySelectForm)]
    private static object? Elfs()
    {
        IllustratedManager.Instance.m_HandbookCollectedConfigIds.AddRange(GameEntry.ConfigTable.Tables.DTElfConfig.DataList
            .Where(static row => row.Level == 3).Take(14).Select(static row => row.ID).Except(IllustratedManager.Instance.m_HandbookCollectedConfigIds));
        return null;
    }
}
