using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.UserAgreementAndPrivacyPolicyForm)]
    private static object Papers() => new UserAgreementAndPrivacyPolicyFormParam { Mode = UserAgreementAndPrivacyPolicyFormParam.PrivacyPolicy };
}
