/** A state, territory or province. `value` is its two-letter code. */
export interface StateProvinceOption {
  value: string
  label: string
}

/**
 * Puerto Rico is here and in `US_TERRITORIES`, so code that joins both lists must drop one of them
 * to keep the codes unique.
 */
export const US_STATES = readList(`
  AL Alabama, AK Alaska, AZ Arizona, AR Arkansas, CA California, CO Colorado, CT Connecticut, DE Delaware,
  DC District of Columbia, FL Florida, GA Georgia, ID Idaho, IL Illinois, IN Indiana, IA Iowa, HI Hawaii,
  KS Kansas, KY Kentucky, LA Louisiana, ME Maine, MD Maryland, MA Massachusetts, MI Michigan, MN Minnesota,
  MS Mississippi, MO Missouri, MT Montana, NE Nebraska, NV Nevada, NH New Hampshire, NJ New Jersey,
  NM New Mexico, NY New York, NC North Carolina, ND North Dakota, OH Ohio, OK Oklahoma, OR Oregon,
  PA Pennsylvania, PR Puerto Rico, RI Rhode Island, SC South Carolina, SD South Dakota, TN Tennessee,
  TX Texas, UT Utah, VT Vermont, VA Virginia, WA Washington, WV West Virginia, WI Wisconsin, WY Wyoming`)

export const CANADIAN_PROVINCES = readList(`
  AB Alberta, BC British Columbia, MB Manitoba, NB New Brunswick, NL Newfoundland and Labrador,
  NT Northwest Territories, NS Nova Scotia, NU Nunavut, ON Ontario, PE Prince Edward Island, QC Quebec,
  SK Saskatchewan, YT Yukon`)

export const US_TERRITORIES = readList(`
  AS American Samoa, GU Guam, MP Northern Mariana Islands, PR Puerto Rico, VI Virgin Islands`)

/**
 * Splits at commas, then takes the text before the first space as the code: "DC District of
 * Columbia" gives `DC` and "District of Columbia". Names therefore can't contain a comma, and a
 * trailing comma would add an empty entry. It must stay a hoisted function, since the constants
 * above call it while the module loads.
 */
function readList(text: string): StateProvinceOption[] {
  return text.split(',').map(entry => {
    // Trimming removes the line breaks and indentation of the template.
    const [value = '', ...nameParts] = entry.trim().split(' ')
    return { value, label: nameParts.join(' ') }
  })
}
